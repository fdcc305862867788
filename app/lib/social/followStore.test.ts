import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { notify } from '@app/lib/notices';
import { fetchOwnFollowingIds, followUser, SocialError, unfollowUser } from '@app/services/social';
import * as store from './followStore';
import { readCachedSuggestions, storeSuggestions } from './suggestions';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));
vi.mock('@app/services/social', async (load) => ({
  ...(await load<typeof import('@app/services/social')>()),
  fetchOwnFollowingIds: vi.fn(),
  followUser: vi.fn(),
  unfollowUser: vi.fn(),
}));

/** A promise that the test settles when it wants. */
function held<Result = void>() {
  let settle!: { resolve(result: Result): void; reject(error: unknown): void };
  const promise = new Promise<Result>((resolve, reject) => (settle = { resolve, reject }));
  return { promise, ...settle };
}

const follows = (...ids: string[]) => ids.map(store.isFollowing);

beforeEach(async () => {
  vi.clearAllMocks();
  store.resetFollowStore();
  vi.mocked(fetchOwnFollowingIds).mockResolvedValue(['ben', 'cleo']);
  vi.mocked(followUser).mockResolvedValue();
  vi.mocked(unfollowUser).mockResolvedValue();
  await store.loadFollowing('ann');
});

test.each([
  ['limit', 'toasts:social.followLimit'],
  ['timeout', 'toasts:social.followFailed'],
] as const)('a follow refused for its %s goes back and says why', async (kind, messageKey) => {
  const answer = held();
  vi.mocked(followUser).mockReturnValueOnce(answer.promise);
  const following = store.setFollowing('dan', true);
  expect(follows('dan')).toEqual([true]);
  // A second press is ignored while the first one is still under way.
  await store.setFollowing('dan', false);
  answer.reject(new SocialError('', kind, ''));
  await following;
  expect(follows('dan')).toEqual([false]);
  expect(notify).toHaveBeenCalledExactlyOnceWith({ messageKey }, 'error');
  expect(unfollowUser).not.toHaveBeenCalled();
});

test('an answer from before a change can’t undo it, and a later one can', async () => {
  const before = store.followStamp();
  await store.setFollowing('dan', true);
  store.reconcileFollowing('dan', false, before);
  expect(follows('dan')).toEqual([true]);
  store.reconcileFollowing('dan', false, store.followStamp());
  expect(follows('dan')).toEqual([false]);
});

test('what is followed and unfollowed while the list loads survives it', async () => {
  const answer = held<string[]>();
  vi.mocked(fetchOwnFollowingIds).mockReturnValueOnce(answer.promise);
  const loading = store.loadFollowing('ann');
  await Promise.all([store.setFollowing('dan', true), store.setFollowing('ben', false)]);
  answer.resolve(['ben', 'cleo']);
  await loading;
  expect(follows('ben', 'cleo', 'dan')).toEqual([false, true, true]);
});

test('an unfollow that fails after a block doesn’t follow again', async () => {
  const answer = held();
  vi.mocked(unfollowUser).mockReturnValueOnce(answer.promise);
  const unfollowing = store.setFollowing('ben', false);
  store.markUnfollowedLocally('ben');
  answer.reject(new SocialError('', 'network', ''));
  await unfollowing;
  expect(follows('ben')).toEqual([false]);
});

test('nothing of one user reaches the next', async () => {
  const answer = held();
  vi.mocked(followUser).mockReturnValueOnce(answer.promise);
  const following = store.setFollowing('dan', true);
  vi.mocked(fetchOwnFollowingIds).mockResolvedValue([]);
  await store.loadFollowing('eve');
  answer.reject(new SocialError('', 'server', ''));
  await following;
  expect(follows('ben', 'dan')).toEqual([false, false]);
  expect(notify).not.toHaveBeenCalled();
});

test('suggestions last until the user follows somebody else', async () => {
  storeSuggestions('ann', [{ userId: 'dan' }]);
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 10);
  expect(readCachedSuggestions('ann')?.value).toEqual([{ userId: 'dan' }]);
  await store.setFollowing('dan', true);
  expect(readCachedSuggestions('ann')).toBeNull();
});
