/** The feed of what the people whom the user follows have done lately. */
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import {
  anyOf,
  fallback,
  listOf,
  number,
  numberOrNull,
  object,
  oneOf,
  text,
  textOrNull,
  validOf,
  type Schema,
} from '@app/utils/validation';
import { call, orUnavailable, type Unavailable } from './call';
import { cardRef, listSummary, type PublicListSummary, type SocialCardRef } from './lists';
import { partOfUserCard, type UserCard } from './people';

interface FeedData {
  /** Cards that were added, the first of them by name. */
  digest: { count: number; top: readonly SocialCardRef[] };
  big_pull: { itemId: number; variant: VariantCode | null; unitUsd: number | null };
  set_completed: { setId: number };
  new_list: { lists: readonly PublicListSummary[] };
  /** The amount in US dollars that the collection has reached. */
  milestone: { stepUsd: number };
}

type FeedKind = keyof FeedData;

export type FeedItem = {
  /**
   * Indexing the mapped type by its own keys turns it into a union with one member per kind, so a
   * check of `kind` also narrows `data`.
   */
  [Kind in FeedKind]: {
    readonly id: number;
    readonly at: string;
    readonly kind: Kind;
    readonly user: Partial<UserCard>;
    readonly data: FeedData[Kind];
  };
}[FeedKind];

export interface FeedCursor {
  readonly at: string;
  readonly id: number;
}

const eventOf = <Kind extends FeedKind>(kind: Kind, data: Schema<FeedData[Kind]>) =>
  object({ id: number, at: text, kind: oneOf(kind), user: partOfUserCard, data });

/**
 * The kind is part of the match, so an event of a kind that isn't listed here fits no schema, and
 * `feedPage` drops it. `listOf` is strict: one unreadable card in `top` fails the whole digest
 * event, where `validOf` would only leave that card out.
 */
const feedItem = anyOf<FeedItem>(
  eventOf('digest', object({ count: number, top: listOf(cardRef) })),
  eventOf('big_pull', object({ itemId: number, variant: textOrNull, unitUsd: numberOrNull })),
  eventOf('set_completed', object({ setId: number })),
  eventOf('new_list', object({ lists: listOf(listSummary) })),
  eventOf('milestone', object({ stepUsd: number })),
);

interface FeedPage {
  items: FeedItem[];
  next: FeedCursor | null;
}

/**
 * A cursor of which either part is unreadable becomes null as a whole, so `next` is never half
 * usable and never costs the items that came with it.
 */
const feedPage = object<FeedPage>({
  items: validOf(feedItem),
  next: fallback(object<FeedCursor>({ at: text, id: number }), null),
});

export const getFeed = (cursor: FeedCursor | null = null, limit?: number): Promise<FeedPage> =>
  call('get_feed', feedPage, { p_cursor: cursor, p_limit: limit });

/**
 * Here an unreadable card is left out and the others are kept, unlike in the digest event of the
 * feed.
 */
const digest = orUnavailable(object({ items: validOf(cardRef) }));

export async function getFeedDigest(eventId: number): Promise<SocialCardRef[] | Unavailable> {
  const answer = await call('get_feed_digest', digest, { p_event_id: eventId });
  return answer === 'unavailable' ? answer : answer.items;
}
