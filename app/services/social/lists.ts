/** Calls about what people show each other: lists, watchlists, and cards to trade. */
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import type { Condition } from '@app/lib/userData/fields';
import {
  call,
  isFields,
  isNumber,
  isUnavailable,
  listOf,
  numberOrNull,
  page,
  textOrNull,
  type Fields,
  type Unavailable,
} from './call';
import { malformed } from './errors';
import { isUser, type ShowcaseItem, type UserCard } from './people';

export interface PublicListSummary {
  readonly id: number;
  readonly name: string | null;
  readonly description: string | null;
  /** Name and description are withheld by moderators. */
  readonly textHidden: boolean;
  readonly cardCount: number;
  readonly image: string | null;
}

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

export interface SocialWatchlist {
  readonly id: number;
  readonly name: string | null;
  readonly textHidden: boolean;
  readonly itemCount: number;
}

export interface SocialWatchlistEntry {
  readonly id: number;
  readonly itemId: number;
  readonly variant: VariantCode | null;
  readonly gradingCompany: string | null;
  readonly gradeName: string | null;
  readonly gradeNumber: number | null;
}

export interface SocialCardRef {
  readonly itemId: number;
  readonly variant: VariantCode | null;
  readonly quantity?: number;
  /** What one copy is worth in US dollars. */
  readonly unitUsd?: number | null;
}

const hasId = ({ id }: Fields) => isNumber(id);
export const isCard = (element: unknown): boolean => isFields(element) && isNumber(element.itemId);

export async function getProfileLists(
  userId: string,
  key: string | null = null,
): Promise<PublicListSummary[] | Unavailable> {
  const answer = await call('get_profile_lists', { p_user_id: userId, p_key: key });
  return isUnavailable(answer) ? 'unavailable' : listOf('get_profile_lists', answer, 'lists', hasId);
}

interface PageOptions {
  key?: string | null;
  /** The cursor: the id at which the page before ended. */
  afterId?: number | null;
  limit?: number;
}

const pageOf = ({ key = null, afterId = null, limit }: PageOptions): Fields => ({
  p_key: key,
  p_after_id: afterId,
  ...page(limit),
});

export interface PublicListPage {
  readonly list: PublicListSummary;
  readonly ownerId: string;
  readonly items: readonly PublicListItem[];
  readonly next: number | null;
}

export async function getPublicListItems(
  listId: number,
  options: PageOptions = {},
): Promise<PublicListPage | Unavailable> {
  const answer = await call('get_public_list_items', { p_list_id: listId, ...pageOf(options) });
  if (isUnavailable(answer)) return 'unavailable';
  if (
    !isFields(answer) ||
    !isFields(answer.list) ||
    !Array.isArray(answer.items) ||
    typeof answer.ownerId !== 'string'
  )
    throw malformed('get_public_list_items');
  return { ...(answer as unknown as PublicListPage), next: (answer.next as number | null) ?? null };
}

const watchlistFrom = ({ id, name, textHidden, itemCount }: Fields): SocialWatchlist => ({
  id: id as number,
  name: textOrNull(name),
  textHidden: textHidden === true,
  itemCount: numberOrNull(itemCount) ?? 0,
});

const entryFrom = (entry: Fields): SocialWatchlistEntry => ({
  id: entry.id as number,
  itemId: entry.itemId as number,
  variant: textOrNull(entry.variant),
  gradingCompany: textOrNull(entry.gradingCompany),
  gradeName: textOrNull(entry.gradeName),
  gradeNumber: numberOrNull(entry.gradeNumber),
});

/** Why the viewer may look: it is theirs, the two follow each other, or they have the link. */
type WatchlistAccess = 'self' | 'mutual' | 'key';
const ACCESSES: readonly unknown[] = ['self', 'mutual', 'key'] satisfies WatchlistAccess[];

export interface WatchlistPage {
  readonly watchlist: SocialWatchlist;
  readonly owner: UserCard;
  readonly hideValues: boolean;
  readonly access: WatchlistAccess | null;
  readonly items: readonly SocialWatchlistEntry[];
  readonly next: number | null;
}

export async function getWatchlistItems(
  watchlistId: number,
  options: PageOptions = {},
): Promise<WatchlistPage | Unavailable> {
  const answer = await call('get_watchlist_items', { p_watchlist_id: watchlistId, ...pageOf(options) });
  if (isUnavailable(answer)) return 'unavailable';
  if (!isFields(answer) || !isFields(answer.watchlist) || !hasId(answer.watchlist) || !isUser(answer.owner))
    throw malformed('get_watchlist_items');
  const items = listOf<Fields>(
    'get_watchlist_items',
    answer,
    'items',
    (entry) => hasId(entry) && isCard(entry),
  );
  return {
    watchlist: watchlistFrom(answer.watchlist),
    owner: answer.owner as unknown as UserCard,
    hideValues: answer.hideValues !== false,
    access: ACCESSES.includes(answer.access) ? (answer.access as WatchlistAccess) : null,
    items: items.map(entryFrom),
    next: numberOrNull(answer.next),
  };
}

export async function getProfileWatchlists(userId: string): Promise<SocialWatchlist[]> {
  const answer = await call('get_profile_watchlists', { p_user_id: userId });
  return listOf<Fields>('get_profile_watchlists', answer, 'watchlists', hasId).map(watchlistFrom);
}

/** The user's wanted cards that somebody else has. */
export async function getWatchlistOverlap(
  userId: string,
  key: string | null = null,
): Promise<SocialCardRef[] | Unavailable> {
  const answer = await call('get_watchlist_overlap', { p_user_id: userId, p_key: key });
  return isUnavailable(answer) ? 'unavailable' : listOf('get_watchlist_overlap', answer, 'items', isCard);
}

/** Answers what the backend has stored. */
export async function setShowcase(items: readonly ShowcaseItem[]): Promise<ShowcaseItem[]> {
  const stored = await call('set_showcase', { p_items: items });
  if (!Array.isArray(stored)) throw malformed('set_showcase');
  return stored as ShowcaseItem[];
}

export interface TradeFriend {
  readonly user: UserCard;
  /** How many cards on the user's watchlists this friend has, and the other way round. */
  readonly theyHave: number;
  readonly theyWant: number;
}

export async function getTradeSummary(): Promise<{ friends: TradeFriend[]; hasMutuals: boolean }> {
  const answer = await call('get_trade_summary');
  const friends = listOf<TradeFriend>(
    'get_trade_summary',
    answer,
    'friends',
    ({ user, theyHave, theyWant }) => isUser(user) && isNumber(theyHave) && isNumber(theyWant),
  );
  return { friends, hasMutuals: (answer as Fields).hasMutuals === true };
}

export interface TradeMatchResult {
  readonly user: UserCard;
  readonly theyHave: readonly SocialCardRef[];
  readonly theyWant: readonly SocialCardRef[];
  readonly sharesWants: boolean;
}

export async function getTradeMatches(friendId: string): Promise<TradeMatchResult | Unavailable> {
  const answer = await call('get_trade_matches', { p_friend: friendId });
  if (isUnavailable(answer)) return 'unavailable';
  if (!isFields(answer) || !isUser(answer.user) || typeof answer.sharesWants !== 'boolean')
    throw malformed('get_trade_matches');
  const cards = (name: string) => listOf<SocialCardRef>('get_trade_matches', answer, name, isCard);
  return {
    ...(answer as unknown as TradeMatchResult),
    theyHave: cards('theyHave'),
    theyWant: cards('theyWant'),
  };
}
