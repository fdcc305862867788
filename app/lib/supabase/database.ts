/**
 * The tables and procedures of the backend, as its migrations leave them. A test of the backend writes this file:
 *
 *     npx vitest run server/backend/rest/schema.test.ts --project units -u
 */
export interface Database {
  /** The names of each table's columns. */
  tables: {
    /**
     * Only names are known here, neither value types nor which columns may be null. `Row` makes
     * each column optional and unknown, so an insert that forgets `client_id` still compiles,
     * while a misspelt column in a filter doesn't.
     */
    collection_items:
      | 'id'
      | 'user_id'
      | 'client_id'
      | 'collection_id'
      | 'item_id'
      | 'variant'
      | 'quantity'
      | 'condition'
      | 'language'
      | 'grading_company'
      | 'grade_name'
      | 'grade_number'
      | 'cert_number'
      | 'custom_value'
      | 'custom_value_currency'
      | 'value_modifier_percent'
      | 'purchase_price'
      | 'purchase_price_currency'
      | 'purchase_date'
      | 'notes'
      | 'created_at'
      | 'updated_at'
      | 'deleted_at'
      | 'recent_changes';
    /**
     * Neither `client_id` nor `deleted_at` exists here, so a filter that compiles for
     * `collection_items` may not compile for this table.
     */
    collection_items_before:
      | 'item_row_id'
      | 'until'
      | 'user_id'
      | 'collection_id'
      | 'item_id'
      | 'variant'
      | 'quantity'
      | 'condition'
      | 'grading_company'
      | 'grade_name'
      | 'grade_number'
      | 'custom_value'
      | 'custom_value_currency'
      | 'value_modifier_percent';
    /**
     * Has every column of `collection_items` but `recent_changes`, and adds those from
     * `acquired_at` on. `fees` and `shipping` have no currency column of their own, unlike
     * `sold_price` and `purchase_price`.
     */
    collection_sales:
      | 'id'
      | 'user_id'
      | 'client_id'
      | 'collection_id'
      | 'item_id'
      | 'variant'
      | 'quantity'
      | 'condition'
      | 'language'
      | 'grading_company'
      | 'grade_name'
      | 'grade_number'
      | 'cert_number'
      | 'custom_value'
      | 'custom_value_currency'
      | 'value_modifier_percent'
      | 'purchase_price'
      | 'purchase_price_currency'
      | 'purchase_date'
      | 'notes'
      | 'created_at'
      | 'updated_at'
      | 'deleted_at'
      | 'acquired_at'
      | 'sold_price'
      | 'sold_price_currency'
      | 'fees'
      | 'shipping'
      | 'venue'
      | 'sold_date'
      | 'sold_note';
    /**
     * Text and image have a flag each, `mod_hide_text` and `mod_hide_image`. `watchlists` has only
     * the first, and no `image` column.
     */
    collections:
      | 'id'
      | 'user_id'
      | 'name'
      | 'description'
      | 'image'
      | 'is_public'
      | 'created_at'
      | 'updated_at'
      | 'deleted_at'
      | 'mod_hide_text'
      | 'mod_hide_image'
      | 'client_id';
    /**
     * For example, `columns<'follows'>('follower_id', 'created_at')` gives "follower_id,
     * created_at", typed for this table alone: a query on another table doesn't accept it.
     */
    follows: 'follower_id' | 'followee_id' | 'created_at';
    /**
     * `register_push_token` takes no `registered_at`, yet `unregister_push_token` requires one
     * beside the token, so its caller must have that time at hand.
     */
    push_tokens:
      | 'token'
      | 'user_id'
      | 'platform'
      | 'app_version'
      | 'device_model'
      | 'os_version'
      | 'locale'
      | 'timezone'
      | 'language'
      | 'social'
      | 'registered_at';
    users:
      | 'id'
      | 'username'
      | 'image'
      | 'currency'
      | 'review_opted_out'
      | 'legacy_created_at'
      | 'legacy_checked_at'
      | 'legacy_email_verified'
      | 'firebase_uid'
      | 'v3_migrated_at'
      | 'v3_migration_status'
      | 'created_at'
      | 'updated_at'
      | 'is_private'
      | 'hide_values'
      | 'leaderboard_opt_in'
      | 'private_link_key'
      | 'mod_hide_username'
      | 'mod_hide_avatar'
      | 'notify_new_follower'
      | 'notify_trade_match'
      | 'notify_highlights'
      | 'notify_weekly_recap'
      | 'v3_legacy_summary'
      | 'last_active_on'
      | 'share_wants'
      | 'favorite_pokemon'
      | 'showcase';
    /**
     * Holds the entries, while `watchlists` holds the lists that `watchlist_id` names. The
     * compiler notices a mix-up of the two only through columns that differ: `user_id` passes for
     * both.
     */
    watchlist:
      | 'id'
      | 'user_id'
      | 'client_id'
      | 'watchlist_id'
      | 'item_id'
      | 'variant'
      | 'grading_company'
      | 'grade_name'
      | 'grade_number'
      | 'created_at'
      | 'updated_at'
      | 'deleted_at';
    watchlists:
      | 'id'
      | 'user_id'
      | 'name'
      | 'is_default'
      | 'is_public'
      | 'link_key'
      | 'created_at'
      | 'updated_at'
      | 'deleted_at'
      | 'mod_hide_text'
      | 'client_id';
    widget_tokens: 'user_id' | 'token';
  };
  /** What each procedure takes. */
  procedures: {
    block_user: { p_user_id: string };
    create_first_collection: { p_name: string };
    /**
     * `p_name` and `p_make_default` can't be left out, though null passes for them, because
     * `Parameters` adds it to the type of each parameter.
     */
    create_watchlist: {
      p_name: string;
      p_make_default: boolean;
      p_is_public?: boolean;
      p_client_id?: string;
    };
    delete_collection_sales: { p_client_ids: readonly string[] };
    delete_watchlist: { p_watchlist_id: number };
    follow_user: { p_user_id: string };
    /**
     * With no keys in the record, `Given` makes the whole argument optional, so
     * `rpc('get_blocked_users')` compiles. The same holds where all parameters are optional, as in
     * `get_suggestions`.
     */
    get_blocked_users: Record<never, never>;
    get_feed: { p_cursor?: unknown; p_limit?: number };
    get_feed_digest: { p_event_id: number };
    get_follow_list: {
      p_user_id: string;
      p_kind: string;
      p_key?: string;
      p_cursor?: unknown;
      p_limit?: number;
    };
    get_leaderboard: { p_board: string; p_scope: string; p_limit?: number };
    get_or_create_widget_token: Record<never, never>;
    get_profile: { p_username: string; p_key?: string };
    get_profile_by_id: { p_user_id: string; p_key?: string };
    get_profile_lists: { p_user_id: string; p_key?: string };
    get_profile_watchlists: { p_user_id: string };
    /**
     * `p_after_id` is a number, whereas `get_feed` and `get_follow_list` take a `p_cursor` of
     * unknown type, whose shape the compiler can't check.
     */
    get_public_list_items: { p_list_id: number; p_key?: string; p_after_id?: number; p_limit?: number };
    get_suggestions: { p_limit?: number };
    get_trade_matches: { p_friend: string };
    get_trade_summary: Record<never, never>;
    get_watchlist_items: { p_watchlist_id: number; p_key?: string; p_after_id?: number; p_limit?: number };
    get_watchlist_overlap: { p_user_id: string; p_key?: string };
    /**
     * Both collections are plain numbers, so a call that swaps `p_from` and `p_to` passes the type
     * check.
     */
    move_collection_items: { p_from: number; p_to: number; p_client_ids: readonly string[] };
    my_v3_import_details: Record<never, never>;
    register_push_token: {
      p_token: string;
      p_platform: string;
      p_app_version: string;
      p_device_model: string;
      p_os_version: string;
      p_locale: string;
      p_timezone: string;
      p_language: string;
      p_social: boolean;
    };
    remove_follower: { p_user_id: string };
    /**
     * `p_list_id` has to be named in every call, if only as null, while `p_watchlist_id` and
     * `p_key` may be left out.
     */
    report_target: {
      p_user_id: string;
      p_list_id: number;
      p_reason: string;
      p_note: string;
      p_watchlist_id?: number;
      p_key?: string;
    };
    report_tool_sessions: { p_rows: unknown };
    reset_private_link: Record<never, never>;
    /**
     * Two different client ids, both strings: a call that swaps `p_client_id` and
     * `p_row_client_id` still compiles. The collection goes by its number instead.
     */
    return_collection_sale: { p_client_id: string; p_collection_id: number; p_row_client_id: string };
    rotate_widget_token: Record<never, never>;
    search_users: { p_query: string };
    sell_collection_item: { p_row_client_id: string; p_sale: unknown };
    set_default_watchlist: { p_watchlist_id: number };
    set_showcase: { p_items: unknown };
    touch_last_active: Record<never, never>;
    unblock_user: { p_user_id: string };
    unfollow_user: { p_user_id: string };
    unregister_push_token: { p_token: string; p_registered_at: string };
    update_collection_sale: { p_client_id: string; p_patch: unknown };
    /**
     * `p_rows` is unknown, so its rows aren't compared with the columns of `collection_items`: a
     * wrong name in them shows only when the backend answers.
     */
    upsert_collection_items: { p_collection_id: number; p_rows: unknown; p_change?: string };
  };
}
