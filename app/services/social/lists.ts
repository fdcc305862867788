/** Calls about what people show each other: lists, watchlists, and cards to trade. */
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { isCondition, type Condition } from '@app/lib/userData/fields';
import {
  fallback,
  flag,
  nullable,
  number,
  numberOrNull,
  object,
  oneOf,
  optional,
  text,
  textOrNull,
  validOf,
  where,
} from '@app/utils/validation';
import { call, isNotOff, isOn, orUnavailable, type Unavailable } from './call';
import { showcase, userCard, type ShowcaseItem, type UserCard } from './people';

export interface PublicListSummary {
  readonly id: number;
  readonly name: string | null;
  readonly description: string | null;
  /** Name and description are withheld by moderators. */
  readonly textHidden: boolean;
  readonly cardCount: number;
  readonly image: string | null;
}

/**
 * Only the id is required. A bare `{ id: 1 }` reads as a list without a name, description or
 * image, with `cardCount` 0 and its text not hidden.
 */
export const listSummary = object<PublicListSummary>({
  id: number,
  name: textOrNull,
  description: textOrNull,
  textHidden: isOn,
  cardCount: fallback(number, 0),
  image: textOrNull,
});

/** A row of somebody's list, as far as others may know it. */
export interface PublicListItem {
  readonly itemId: number;
  readonly quantity: number;
  readonly variant: VariantCode | null;
  readonly condition: Condition | null;
  readonly customValue: number | null;
  readonly customValueCurrency: string | null;
  readonly valueModifierPercent: number | null;
  readonly gradingCompany: string | null;
  readonly gradeName: string | null;
  readonly gradeNumber: number | null;
}

/**
 * No field is required, so that a row isn't lost for what it lacks: `{ quantity: 2 }` becomes a
 * row with quantity 2, `itemId` NaN and null elsewhere. NaN equals nothing, itself included, so it
 * takes `Number.isNaN` to find such a row.
 */
const publicItem = object<PublicListItem>({
  // Without a known card the row still counts as one.
  itemId: fallback(number, NaN),
  quantity: fallback(number, 0),
  variant: textOrNull,
  condition: fallback(where<Condition>(isCondition), null),
  customValue: numberOrNull,
  customValueCurrency: textOrNull,
  valueModifierPercent: numberOrNull,
  gradingCompany: textOrNull,
  gradeName: textOrNull,
  gradeNumber: numberOrNull,
});

export interface SocialWatchlist {
  readonly id: number;
  readonly name: string | null;
  readonly textHidden: boolean;
  readonly itemCount: number;
}

/**
 * As with lists, a missing count reads as 0 and only a missing id drops the watchlist.
 */
const watchlist = object<SocialWatchlist>({
  id: number,
  name: textOrNull,
  textHidden: isOn,
  itemCount: fallback(number, 0),
});

export interface SocialWatchlistEntry {
  readonly id: number;
  readonly itemId: number;
  readonly variant: VariantCode | null;
  readonly gradingCompany: string | null;
  readonly gradeName: string | null;
  readonly gradeNumber: number | null;
}

/**
 * An entry without a readable `itemId` is dropped from its page, unlike a row of a public list,
 * which stays with NaN.
 */
const watchlistEntry = object<SocialWatchlistEntry>({
  id: number,
  itemId: number,
  variant: textOrNull,
  gradingCompany: textOrNull,
  gradeName: textOrNull,
  gradeNumber: numberOrNull,
});

export interface SocialCardRef {
  readonly itemId: number;
  readonly variant: VariantCode | null;
  readonly quantity?: number;
  /** What one copy is worth in US dollars. */
  readonly unitUsd?: number | null;
}

/**
 * Null and undefined differ in `unitUsd`: null is what the backend sent, undefined means that the
 * field was absent or couldn't be read.
 */
export const cardRef = object<SocialCardRef>({
  itemId: number,
  variant: textOrNull,
  quantity: optional(number),
  unitUsd: optional(nullable(number)),
});

/**
 * `orUnavailable` looks for a refusal first, so the result is either the bare string or an object
 * with `lists`. Lists that can't be read are left out of it.
 */
const profileLists = orUnavailable(object({ lists: validOf(listSummary) }));

export async function getProfileLists(
  userId: string,
  key: string | null = null,
): Promise<PublicListSummary[] | Unavailable> {
  const answer = await call('get_profile_lists', profileLists, { p_user_id: userId, p_key: key });
  return answer === 'unavailable' ? answer : answer.lists;
}

interface PageOptions {
  key?: string | null;
  /** The cursor: the id at which the page before ended. */
  afterId?: number | null;
  limit?: number;
}

/**
 * Turns the options into the procedure's parameter names. Key and cursor go out as explicit nulls,
 * whereas a missing `limit` stays undefined and so drops out of the JSON.
 */
const pageOf = ({ key = null, afterId = null, limit }: PageOptions) => ({
  p_key: key,
  p_after_id: afterId,
  p_limit: limit,
});

export interface PublicListPage {
  readonly list: PublicListSummary;
  readonly ownerId: string;
  readonly items: readonly PublicListItem[];
  /**
   * Goes back in as `afterId` to get the page that follows.
   */
  readonly next: number | null;
}

/**
 * The page fails as a whole when `list` or `ownerId` can't be read, since its rows would then
 * belong to nothing. A missing `next` only becomes null.
 */
const publicListPage = orUnavailable(
  object<PublicListPage>({
    list: listSummary,
    ownerId: text,
    items: validOf(publicItem),
    next: numberOrNull,
  }),
);

export const getPublicListItems = (
  listId: number,
  options: PageOptions = {},
): Promise<PublicListPage | Unavailable> =>
  call('get_public_list_items', publicListPage, { p_list_id: listId, ...pageOf(options) });

/** Why the viewer may look: it is theirs, the two follow each other, or they have the link. */
type WatchlistAccess = 'self' | 'mutual' | 'key';

export interface WatchlistPage {
  readonly watchlist: SocialWatchlist;
  readonly owner: UserCard;
  readonly hideValues: boolean;
  readonly access: WatchlistAccess | null;
  readonly items: readonly SocialWatchlistEntry[];
  readonly next: number | null;
}

/**
 * The fallbacks lean to the careful side: `hideValues` is false only when the answer says so, and
 * an `access` other than the three known words becomes null instead of failing the page.
 */
const watchlistPage = orUnavailable(
  object<WatchlistPage>({
    watchlist,
    owner: userCard,
    hideValues: isNotOff,
    access: fallback(oneOf('self', 'mutual', 'key'), null),
    items: validOf(watchlistEntry),
    next: numberOrNull,
  }),
);

export const getWatchlistItems = (
  watchlistId: number,
  options: PageOptions = {},
): Promise<WatchlistPage | Unavailable> =>
  call('get_watchlist_items', watchlistPage, { p_watchlist_id: watchlistId, ...pageOf(options) });

/**
 * This answer isn't wrapped in `orUnavailable`. A refusal has no `watchlists` and therefore fails
 * as malformed, so the caller gets a plain array or a `SocialError`.
 */
export async function getProfileWatchlists(userId: string): Promise<SocialWatchlist[]> {
  const answer = object({ watchlists: validOf(watchlist) });
  return (await call('get_profile_watchlists', answer, { p_user_id: userId })).watchlists;
}

/**
 * A refusal and an empty overlap stay apart: the first is the string `unavailable`, the second an
 * empty array.
 */
const overlap = orUnavailable(object({ items: validOf(cardRef) }));

/** The user's wanted cards that somebody else has. */
export async function getWatchlistOverlap(
  userId: string,
  key: string | null = null,
): Promise<SocialCardRef[] | Unavailable> {
  const answer = await call('get_watchlist_overlap', overlap, { p_user_id: userId, p_key: key });
  return answer === 'unavailable' ? answer : answer.items;
}

/** Returns what the backend has stored. */
export const setShowcase = (items: readonly ShowcaseItem[]): Promise<ShowcaseItem[]> =>
  call('set_showcase', showcase, { p_items: items });

export interface TradeFriend {
  readonly user: UserCard;
  /** How many cards on the user's watchlists this friend has, and the other way round. */
  readonly theyHave: number;
  readonly theyWant: number;
}

interface TradeSummary {
  friends: TradeFriend[];
  hasMutuals: boolean;
}

/**
 * A friend needs a readable user and both counts to stay in the list. One missing number drops
 * that friend and not the summary, and a missing `hasMutuals` reads as false.
 */
const tradeSummary = object<TradeSummary>({
  friends: validOf(object<TradeFriend>({ user: userCard, theyHave: number, theyWant: number })),
  hasMutuals: isOn,
});

export const getTradeSummary = (): Promise<TradeSummary> => call('get_trade_summary', tradeSummary);

export interface TradeMatchResult {
  readonly user: UserCard;
  readonly theyHave: readonly SocialCardRef[];
  readonly theyWant: readonly SocialCardRef[];
  readonly sharesWants: boolean;
}

/**
 * `sharesWants` has no fallback. Without it the answer is malformed, so `{ user, theyHave: [],
 * theyWant: [] }` rejects instead of passing for a friend who shares nothing.
 */
const tradeMatches = orUnavailable(
  object<TradeMatchResult>({
    user: userCard,
    theyHave: validOf(cardRef),
    theyWant: validOf(cardRef),
    sharesWants: flag,
  }),
);

export const getTradeMatches = (friendId: string): Promise<TradeMatchResult | Unavailable> =>
  call('get_trade_matches', tradeMatches, { p_friend: friendId });
