/** The signed-in user's social settings: what others may see, and what the user is notified of. */
import { supabase } from '@app/lib/supabase';
import { columns } from '@app/lib/supabase/queries';
import { fallback, fieldsOf, numberOrNull, text, textOrNull } from '@app/utils/validation';
import { call, isNotOff, isOn } from './call';
import { showcase, type ShowcaseItem } from './people';
import { fail, malformed, SocialError, toSocialError } from './errors';

export interface OwnSocial {
  readonly isPrivate: boolean;
  /** Opens the profile to whoever has it, also while it is private. */
  readonly privateLinkKey: string | null;
  readonly hideValues: boolean;
  /** Whether friends see the user's watchlists. */
  readonly shareWants: boolean;
  readonly leaderboardOptIn: boolean;
  /** The national number of a species. */
  readonly favoritePokemon: number | null;
  readonly showcase: readonly ShowcaseItem[];
  /** Hidden from others after reports. */
  readonly modHideUsername: boolean;
  readonly modHideAvatar: boolean;
  readonly notifyNewFollower: boolean;
  readonly notifyTradeMatch: boolean;
  readonly notifyHighlights: boolean;
  readonly notifyWeeklyRecap: boolean;
}

/**
 * Leaves out what `updateOwnSocial` doesn't write: the key is replaced by `resetPrivateLink`, the
 * showcase goes through `setShowcase`, and the moderation flags are only read here.
 */
export type OwnSocialChange = Partial<
  Omit<OwnSocial, 'privateLinkKey' | 'showcase' | 'modHideUsername' | 'modHideAvatar'>
>;

/**
 * Serves both the select and the update. `satisfies` makes a field of `OwnSocial` without a column
 * a type error. `fetchOwnSocial` reads the row by the column names themselves, so a renamed column
 * has to change there too.
 */
const COLUMNS = {
  isPrivate: 'is_private',
  privateLinkKey: 'private_link_key',
  hideValues: 'hide_values',
  shareWants: 'share_wants',
  leaderboardOptIn: 'leaderboard_opt_in',
  favoritePokemon: 'favorite_pokemon',
  showcase: 'showcase',
  modHideUsername: 'mod_hide_username',
  modHideAvatar: 'mod_hide_avatar',
  notifyNewFollower: 'notify_new_follower',
  notifyTradeMatch: 'notify_trade_match',
  notifyHighlights: 'notify_highlights',
  notifyWeeklyRecap: 'notify_weekly_recap',
} as const satisfies Readonly<Record<keyof OwnSocial, string>>;

export async function fetchOwnSocial(userId: string): Promise<OwnSocial> {
  const client = await supabase();
  const { data, error, status } = await client
    .from('users')
    .select(columns(...Object.values(COLUMNS)))
    .eq('id', userId)
    .maybeSingle()
    .then(null, (thrown) => {
      // Failures that the backend answers with arrive in `error` and go through `fail`. This
      // covers what the client throws, so that callers meet a `SocialError` either way.
      throw toSocialError(thrown);
    });
  if (error) fail(error, status);
  // `maybeSingle` gives null data and no error when no row matches, so that case needs its own
  // check.
  if (!data) throw malformed('fetchOwnSocial');
  // The defaults for unreadable columns differ by setting: privacy, hidden values and moderation
  // flags fall to false, while sharing, the leaderboard and notifications fall to true.
  const row = fieldsOf(data);
  return {
    isPrivate: isOn(row.is_private),
    privateLinkKey: textOrNull(row.private_link_key),
    hideValues: isOn(row.hide_values),
    shareWants: isNotOff(row.share_wants),
    leaderboardOptIn: isNotOff(row.leaderboard_opt_in),
    favoritePokemon: numberOrNull(row.favorite_pokemon),
    showcase: fallback(showcase, [])(row.showcase),
    modHideUsername: isOn(row.mod_hide_username),
    modHideAvatar: isOn(row.mod_hide_avatar),
    notifyNewFollower: isNotOff(row.notify_new_follower),
    notifyTradeMatch: isNotOff(row.notify_trade_match),
    notifyHighlights: isNotOff(row.notify_highlights),
    notifyWeeklyRecap: isNotOff(row.notify_weekly_recap),
  };
}

export async function updateOwnSocial(userId: string, change: OwnSocialChange): Promise<void> {
  const client = await supabase();
  // Only the fields present in `change` become columns: `{ isPrivate: true }` is sent as `{
  // is_private: true }` and leaves the other settings alone.
  const row = Object.fromEntries(
    Object.entries(change).map(([field, value]) => [COLUMNS[field as keyof OwnSocial], value]),
  );
  const { data, error, status } = await client
    .from('users')
    .update(row)
    .eq('id', userId)
    .select('id')
    .then(null, (thrown) => {
      throw toSocialError(thrown);
    });
  if (error) fail(error, status);
  // An update that matches no row is no error for the backend. Selecting the id makes it visible
  // as an empty array, which would otherwise pass for a saved change.
  if (!data?.length) throw new SocialError('updateOwnSocial: no row', 'server', '');
}

/** Returns the new key of the user's private link; the former one opens nothing any more. */
export const resetPrivateLink = (): Promise<string> => call('reset_private_link', text);
