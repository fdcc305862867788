import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { loadFollowing, isFollowing, resetFollowStore } from '@app/lib/social/followStore';
import { clearRecentProfiles, getRecentProfiles, loadRecentProfiles } from '@app/lib/social/recentProfiles';
import * as social from '@app/services/social';
import { recordErrorOnce } from '@app/utils/logs';
import { loadProfile } from './loadProfile';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));
vi.mock('@app/services/social', async (load) => {
  const real = await load<typeof import('@app/services/social')>();
  const calls = Object.entries(real).filter(([name]) => /^(get|fetch)/.test(name));
  return { ...real, ...Object.fromEntries(calls.map(([name]) => [name, vi.fn()])) };
});

const ben = { userId: 'ben', username: 'ben', viewerFollows: true, followsViewer: true, isPrivate: false };
const [list, card, watchlist] = [{ id: 1 }, { itemId: 6 }, { id: 2 }];
const refused = (kind: social.SocialErrorKind) => new social.SocialError('', kind, '');

function answers(profile: object) {
  vi.mocked(social.getProfile).mockResolvedValue({ status: 'ok', profile } as never);
  vi.mocked(social.getProfileLists).mockResolvedValue([list] as never);
  vi.mocked(social.getWatchlistOverlap).mockResolvedValue([card] as never);
  vi.mocked(social.getProfileWatchlists).mockResolvedValue([watchlist] as never);
}

const load = (isWanted = true) => loadProfile('ben', '', null, () => isWanted);

beforeEach(async () => {
  vi.clearAllMocks();
  resetFollowStore();
  vi.mocked(social.fetchOwnFollowingIds).mockResolvedValue([]);
  await loadFollowing('ann');
  loadRecentProfiles('ann');
  clearRecentProfiles();
  answers(ben);
});

test('friends see everything, and what failed beside the profile is left out', async () => {
  const all = { state: 'ok', lists: [list], overlap: [card], watchlists: [watchlist], watchlistsAsked: true };
  expect(await load()).toMatchObject(all);
  expect(isFollowing('ben')).toBe(true);
  expect(getRecentProfiles()).toMatchObject([{ userId: 'ben' }]);

  vi.mocked(social.getWatchlistOverlap).mockRejectedValue(refused('network'));
  vi.mocked(social.getProfileWatchlists).mockRejectedValue(refused('server'));
  expect(await load()).toMatchObject({ state: 'ok', lists: [list], overlap: [], watchlists: [] });
  expect(recordErrorOnce).toHaveBeenCalledTimes(1);
});

test.each([
  ['of the viewer themselves', { ...ben, isSelf: true }, true],
  ['of a stranger who is private, by a link', { ...ben, viewerFollows: false, isPrivate: true }, true],
  ['that nobody waits for any more', ben, false],
])('a profile %s isn’t among those visited last', async (_, profile, isWanted) => {
  answers(profile);
  expect(await load(isWanted)).toMatchObject({ state: 'ok' });
  expect(getRecentProfiles()).toEqual([]);
});

test('a profile that is gone is no failure', async () => {
  vi.mocked(social.getProfileLists).mockResolvedValueOnce('unavailable');
  expect(await load()).toEqual({ state: 'unavailable' });
  for (const [kind, state] of [
    ['private', 'unavailable'],
    ['unavailable', 'unavailable'],
    ['timeout', 'error'],
  ] as const) {
    vi.mocked(social.getProfile).mockRejectedValueOnce(refused(kind));
    expect(await load()).toEqual({ state });
  }
  expect(recordErrorOnce).not.toHaveBeenCalled();
});
