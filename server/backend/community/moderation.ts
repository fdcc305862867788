/** Moderation: lists what collectors have reported, and hides reported names, photos and lists from others. */
import type { Database } from '../database.ts';

/**
 * The statements that hide each kind of content, by the reason that the app reports it with. Whatever its owner puts in
 * its place is shown.
 */
const HIDE = {
  username: 'update public.users set mod_hide_username = $2 where id = $1::uuid',
  avatar: 'update public.users set mod_hide_avatar = $2 where id = $1::uuid',
  list_text: 'update public.collections set mod_hide_text = $2 where id = $1::bigint',
  list_image: 'update public.collections set mod_hide_image = $2 where id = $1::bigint',
  watchlist_text: 'update public.watchlists set mod_hide_text = $2 where id = $1::bigint',
};

type Hideable = keyof typeof HIDE;
export const isHideable = (text: string): text is Hideable => Object.hasOwn(HIDE, text);

const PARTS = ['name', 'description'] as const;
type Part = (typeof PARTS)[number];
export const isPart = (text: string): text is Part => (PARTS as readonly string[]).includes(text);

export interface Complaint {
  id: string;
  reason: string;
  note: string | null;
  at: string;
  username: string | null;
  /** The id of the user or list whose content the reason can hide. */
  target: string;
  text: string | null;
  /** Whether the reported text is a name and a description, either of which may be the reason. */
  hasParts: boolean;
  isHidden: boolean;
}

const OPEN_REPORTS = `
  select report.id::text, reason, note, report.created_at::text as at, person.username,
    case when reason like 'list%' then collection_id::text when reason like 'watchlist%' then watchlist_id::text
      else person.id::text end as target,
    coalesce(list.name || coalesce(': ' || list.description, ''), wishes.name) as text,
    reason = 'list_text' and list.description <> '' is true as "hasParts",
    coalesce(case reason when 'username' then person.mod_hide_username when 'avatar' then person.mod_hide_avatar
      when 'list_text' then list.mod_hide_text when 'list_image' then list.mod_hide_image
      when 'watchlist_text' then wishes.mod_hide_text end, false) as "isHidden"
  from private.reports as report join public.users as person on person.id = user_id
  left join public.collections as list on list.id = collection_id
  left join public.watchlists as wishes on wishes.id = watchlist_id
  where closed_at is null order by report.id desc limit 200`;

export class Moderation {
  readonly #database: Database;

  constructor(database: Database) {
    this.#database = database;
  }

  async reports(): Promise<Complaint[]> {
    return (await this.#database.query<Complaint>(OPEN_REPORTS)).rows;
  }

  /**
   * `target` is the id of the user for names and photos, and of the list for the others. A list's text may be hidden for
   * one part of it, and is shown again when its owner changes that one.
   */
  async hide(what: Hideable, target: string, hidden = true, part: Part | '' = ''): Promise<void> {
    await this.#database.transaction(async (transaction) => {
      await transaction.query(`select set_config('moderation.part', $1, true)`, [part]);
      await transaction.query(HIDE[what], [target, hidden]);
    });
  }

  async close(report: string): Promise<void> {
    await this.#database.query('update private.reports set closed_at = now() where id = $1::bigint', [
      report,
    ]);
  }

  /** The made-up collectors' addresses, for signing in as one of them on the developer console. */
  async madeUp(): Promise<{ email: string; username: string }[]> {
    const { rows } = await this.#database.query<{ email: string; username: string }>(
      `select email, username from private.made_up_collectors join public.users on id = user_id
       join auth.users as account using (id) order by lower(username)`,
    );
    return rows;
  }
}
