/** The feed of what the people whom the user follows have done lately. */
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import {
  call,
  isFields,
  isNumber,
  isText,
  isUnavailable,
  listOf,
  page,
  type Fields,
  type Unavailable,
} from './call';
import { isCard, type PublicListSummary, type SocialCardRef } from './lists';
import type { UserCard } from './people';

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

const hasAll = (list: unknown, isElement: (element: unknown) => boolean): boolean =>
  Array.isArray(list) && list.every(isElement);

/** Checks that an event has the data that is needed to show it. */
const IS_WHOLE: Readonly<Record<FeedKind, (data: Fields) => boolean>> = {
  digest: ({ count, top }) => isNumber(count) && hasAll(top, isCard),
  big_pull: isCard,
  set_completed: ({ setId }) => isNumber(setId),
  new_list: ({ lists }) => hasAll(lists, (list) => isFields(list) && isNumber(list.id)),
  milestone: ({ stepUsd }) => isNumber(stepUsd),
};

const isFeedItem = ({ id, at, kind, user, data }: Fields): boolean =>
  isNumber(id) &&
  isText(at) &&
  isFields(user) &&
  isFields(data) &&
  isText(kind) &&
  Object.hasOwn(IS_WHOLE, kind) &&
  IS_WHOLE[kind as FeedKind](data);

export async function getFeed(
  cursor: FeedCursor | null = null,
  limit?: number,
): Promise<{ items: FeedItem[]; next: FeedCursor | null }> {
  const answer = await call('get_feed', { p_cursor: cursor, ...page(limit) });
  const items = listOf<FeedItem>('get_feed', answer, 'items', isFeedItem);
  const { next } = answer as Fields;
  const goesOn = isFields(next) && isText(next.at) && isNumber(next.id);
  return { items, next: goesOn ? (next as unknown as FeedCursor) : null };
}

export async function getFeedDigest(eventId: number): Promise<SocialCardRef[] | Unavailable> {
  const answer = await call('get_feed_digest', { p_event_id: eventId });
  return isUnavailable(answer) ? 'unavailable' : listOf('get_feed_digest', answer, 'items', isCard);
}
