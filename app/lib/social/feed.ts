/** The feed as far as it has been read, page by page from the newest event on. */
import {
  getFeed,
  recordSocialFault,
  type FeedCursor,
  type FeedItem,
  type UserCard,
} from '@app/services/social';
import { liveValue, type LiveValue } from '@app/utils/liveValue';
import { followGraphChangedAt, followStamp, isFollowing, reconcileCards } from './followStore';

/** Pages can hold nothing new. After so many in a row the user has to ask for more again. */
const MAX_EMPTY_PAGES = 10;
/** From this age on the feed is read anew when the user comes back to its top. */
export const FEED_REFRESH_MS = 300_000;

export interface FeedState {
  /** The status of the first read. A later read that fails leaves it as it was. */
  readonly status: 'loading' | 'ready' | 'error';
  readonly items: readonly FeedItem[];
  /** Where older events begin; null at the end. */
  readonly next: FeedCursor | null;
  /** Milliseconds since the epoch. */
  readonly loadedAt: number;
  readonly refreshing: boolean;
  readonly loadingMore: boolean;
  /** Only `retryMore` goes on from here. */
  readonly moreError: boolean;
}

export interface Feed {
  readonly state: Pick<LiveValue<FeedState>, 'value' | 'watch'>;
  /** Reads the first page, unless that has been done. */
  start(): void;
  /** The user wants the newest. */
  refresh(): void;
  refreshIfStale(): void;
  retry(): void;
  loadMore(): void;
  retryMore(): void;
  /** Drops whatever is still on its way. */
  stop(): void;
}

const NOTHING_YET: FeedState = {
  status: 'loading',
  items: [],
  next: null,
  loadedAt: 0,
  refreshing: false,
  loadingMore: false,
  moreError: false,
};

interface Stretch {
  items: FeedItem[];
  /** The users of all events that were read, those already known included. */
  users: UserCard[];
  next: FeedCursor | null;
}

/** The next events that aren't known yet. Null when the read isn't wanted any more. */
async function readOn(
  from: FeedCursor | null,
  known: readonly FeedItem[],
  isWanted: () => boolean,
): Promise<Stretch | 'error' | null> {
  const ids = new Set(known.map(({ id }) => id));
  const users: UserCard[] = [];
  let cursor = from;
  for (let page = 1; ; page++) {
    let answer: Awaited<ReturnType<typeof getFeed>>;
    try {
      answer = await getFeed(cursor);
    } catch (error) {
      recordSocialFault(error);
      return isWanted() ? 'error' : null;
    }
    if (!isWanted()) return null;
    const items = answer.items.filter(({ id }) => !ids.has(id) && ids.add(id));
    users.push(...answer.items.flatMap(({ user }) => (user.userId ? [user as UserCard] : [])));
    // A page that leads to itself is the last one.
    const { next } = answer;
    const goesOn = next && !(next.id === cursor?.id && next.at === cursor.at);
    cursor = goesOn ? next : null;
    if (items.length || !cursor || page === MAX_EMPTY_PAGES) return { items, users, next: cursor };
  }
}

/** One for each user. */
export function createFeed(): Feed {
  const state = liveValue(NOTHING_YET);
  const change = (changes: Partial<FeedState>) => state.set({ ...state.value, ...changes });
  /** Goes up with every read from the start, which makes answers to earlier reads stale. */
  let generation = 0;
  let isLoading = false;
  /** What `followGraphChangedAt` was when the newest read from the start began, and the one that is shown. */
  let followsAsked = 0;
  let followsShown = 0;

  async function load(changes: Partial<FeedState> = {}) {
    const began = ++generation;
    isLoading = true;
    followsAsked = followGraphChangedAt();
    change({ ...changes, loadingMore: false });
    const since = followStamp();
    const read = await readOn(null, [], () => began === generation);
    if (!read) return;
    isLoading = false;
    if (read === 'error') {
      const status = state.value.status === 'ready' ? 'ready' : 'error';
      return change({ status, refreshing: false });
    }
    followsShown = followsAsked;
    reconcileCards(read.users, since);
    const { items, next } = read;
    state.set({ ...NOTHING_YET, status: 'ready', items, next, loadedAt: Date.now() });
  }

  async function more() {
    const { status, next, loadingMore } = state.value;
    if (isLoading || status !== 'ready' || !next || loadingMore) return;
    const began = generation;
    change({ loadingMore: true, moreError: false });
    const since = followStamp();
    const read = await readOn(next, state.value.items, () => began === generation);
    if (!read) return;
    if (read === 'error') return change({ loadingMore: false, moreError: true });
    reconcileCards(read.users, since);
    change({ items: [...state.value.items, ...read.items], next: read.next, loadingMore: false });
  }

  return {
    state,
    start: () => void (generation === 0 && load()),
    refresh: () => void load({ refreshing: true }),
    refreshIfStale() {
      const { loadedAt, items } = state.value;
      if (!isLoading && !loadedAt) return;
      // A read that is on its way may have begun too early to hold what somebody new has done: it is replaced too.
      if ((isLoading ? followsAsked : followsShown) !== followGraphChangedAt()) {
        const showsNothing = !items.some(({ user }) => isFollowing(user.userId!));
        void load(showsNothing ? { status: 'loading' } : {});
      } else if (!isLoading && Date.now() - loadedAt >= FEED_REFRESH_MS) void load();
    },
    retry: () => void load({ status: 'loading' }),
    loadMore: () => void (!state.value.moreError && more()),
    retryMore: () => void more(),
    stop: () => void generation++,
  };
}
