import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { getFeed, SocialError, type FeedItem } from '@app/services/social';
import { groupByDay } from './daySections';
import { createFeed, FEED_REFRESH_MS, type Feed } from './feed';
import { isFollowing, loadFollowing, setFollowing } from './followStore';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/services/social', async (load) => ({
  ...(await load<typeof import('@app/services/social')>()),
  fetchOwnFollowingIds: async () => [],
  followUser: async () => {},
  getFeed: vi.fn(),
}));

const event = (id: number): FeedItem => ({
  id,
  at: '2026-05-04T10:00:00Z',
  kind: 'milestone',
  user: { userId: 'ben', viewerFollows: true },
  data: { stepUsd: 100 },
});
const cursor = (id: number) => ({ at: '2026-05-04T10:00:00Z', id });
const page = (ids: number[], next: number | null) => ({
  items: ids.map(event),
  next: next === null ? null : cursor(next),
});
const offline = new SocialError('', 'network', '');

const ids = ({ state }: Feed) => state.value.items.map(({ id }) => id);

async function openFeed(...pages: Awaited<ReturnType<typeof getFeed>>[]): Promise<Feed> {
  for (const each of pages) vi.mocked(getFeed).mockResolvedValueOnce(each);
  const feed = createFeed();
  feed.start();
  await vi.waitFor(() => expect(feed.state.value.status).toBe('ready'));
  return feed;
}

beforeEach(async () => {
  vi.useRealTimers();
  vi.mocked(getFeed).mockReset();
  await loadFollowing('ann');
});

test('pages without news are passed over, ten at a time, and no event is there twice', async () => {
  const feed = await openFeed(page([], 9), page([9, 8], 8));
  expect(ids(feed)).toEqual([9, 8]);
  expect(isFollowing('ben')).toBe(true);

  vi.mocked(getFeed).mockImplementation(async (from) => page([9, 8], from!.id + 100));
  feed.loadMore();
  await vi.waitFor(() => expect(feed.state.value.loadingMore).toBe(false));
  expect(getFeed).toHaveBeenCalledTimes(12);
  expect(feed.state.value).toMatchObject({ next: cursor(1008), moreError: false });

  // A page that leads to itself ends the feed.
  vi.mocked(getFeed).mockResolvedValue(page([8, 7], 1008));
  feed.loadMore();
  await vi.waitFor(() => expect(ids(feed)).toEqual([9, 8, 7]));
  expect(feed.state.value.next).toBeNull();
});

test('a page that failed is asked for again only when the user says so', async () => {
  const feed = await openFeed(page([9], 9));
  vi.mocked(getFeed).mockRejectedValueOnce(offline);
  feed.loadMore();
  await vi.waitFor(() => expect(feed.state.value.moreError).toBe(true));
  feed.loadMore();
  expect(getFeed).toHaveBeenCalledTimes(2);
  vi.mocked(getFeed).mockResolvedValueOnce(page([8], null));
  feed.retryMore();
  await vi.waitFor(() => expect(ids(feed)).toEqual([9, 8]));
});

test('a fresh start takes the place of everything, but not when it fails, and drops a page that comes late', async () => {
  const feed = await openFeed(page([9], 9));
  let answer!: (page: Awaited<ReturnType<typeof getFeed>>) => void;
  vi.mocked(getFeed).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  feed.loadMore();
  vi.mocked(getFeed).mockRejectedValueOnce(offline);
  feed.refresh();
  expect(feed.state.value.refreshing).toBe(true);
  await vi.waitFor(() => expect(feed.state.value.refreshing).toBe(false));
  expect(feed.state.value).toMatchObject({ status: 'ready', items: [{ id: 9 }] });

  vi.mocked(getFeed).mockResolvedValueOnce(page([11, 10], null));
  feed.refresh();
  answer(page([8], null));
  await vi.waitFor(() => expect(ids(feed)).toEqual([11, 10]));
});

test('the feed is read anew by itself once it is five minutes old', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const feed = await openFeed(page([9], null));
  const staleAt = feed.state.value.loadedAt + FEED_REFRESH_MS;
  vi.setSystemTime(staleAt - 1);
  feed.refreshIfStale();
  expect(getFeed).toHaveBeenCalledTimes(1);
  vi.setSystemTime(staleAt);
  vi.mocked(getFeed).mockResolvedValueOnce(page([10], null));
  feed.refreshIfStale();
  await vi.waitFor(() => expect(ids(feed)).toEqual([10]));
});

test('whoever has just been followed is in the feed, also when it was being read meanwhile', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const feed = await openFeed(page([], null));
  const follow = async (userId: string) => {
    vi.setSystemTime(Date.now() + 1);
    await setFollowing(userId, true);
    feed.refreshIfStale();
  };
  vi.mocked(getFeed).mockReturnValueOnce(new Promise(() => {}));
  await follow('cat');
  expect(feed.state.value.status).toBe('loading');
  vi.mocked(getFeed).mockRejectedValueOnce(offline);
  await follow('ben');
  await vi.waitFor(() => expect(feed.state.value.status).toBe('error'));

  // A failed page is read again, and one that was read isn't.
  vi.mocked(getFeed).mockResolvedValueOnce(page([9], null));
  feed.refreshIfStale();
  await vi.waitFor(() => expect(ids(feed)).toEqual([9]));
  feed.refreshIfStale();
  expect(getFeed).toHaveBeenCalledTimes(4);
});

test('events stand under the day that they had here', () => {
  const at = (day: number, hour: number, minute = 0) => new Date(2026, 2, day, hour, minute).toISOString();
  const events = [at(31, 9), at(30, 23, 59), at(30, 0), at(29, 23, 59), at(24, 0), at(23, 23, 59), 'soon'];
  const sections = groupByDay(
    events.map((at) => ({ at })),
    new Date(2026, 2, 30, 12).getTime(),
  );
  expect(sections.map(({ title, items }) => [title, items.map(({ at }) => events.indexOf(at))])).toEqual([
    ['today', [0, 1, 2]],
    ['yesterday', [3]],
    ['thisWeek', [4]],
    ['earlier', [5, 6]],
  ]);
});
