import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { notify } from '@app/lib/notices';
import {
  fetchOwnSocial,
  setShowcase,
  SocialError,
  updateOwnSocial,
  type OwnSocial,
} from '@app/services/social';
import * as own from './ownSocial';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));
vi.mock('@app/services/social', async (load) => ({
  ...(await load<typeof import('@app/services/social')>()),
  fetchOwnSocial: vi.fn(),
  updateOwnSocial: vi.fn(),
  setShowcase: vi.fn(),
}));

const SETTINGS = { isPrivate: false, hideValues: false, leaderboardOptIn: true } as OwnSocial;
const offline = new SocialError('', 'network', '');
const shown = () => own.getOwnSocial();

/** A promise that the test settles when it wants. */
function held<Result = void>() {
  let settle!: { resolve(result: Result): void; reject(error: unknown): void };
  const promise = new Promise<Result>((resolve, reject) => (settle = { resolve, reject }));
  return { promise, ...settle };
}

beforeEach(async () => {
  vi.clearAllMocks();
  own.resetOwnSocial();
  vi.mocked(fetchOwnSocial).mockResolvedValue(SETTINGS);
  vi.mocked(updateOwnSocial).mockResolvedValue();
  await own.loadOwnSocial('ann');
});

test('a failed edit puts back only what no later edit has taken over', async () => {
  const first = held();
  vi.mocked(updateOwnSocial).mockReturnValueOnce(first.promise);
  const edits = [
    own.setOwnSocial({ isPrivate: true, hideValues: true }),
    own.setOwnSocial({ hideValues: true }),
  ];
  // Writes go out one after the other, or the older value could win.
  await new Promise((resolve) => setTimeout(resolve));
  expect(updateOwnSocial).toHaveBeenCalledTimes(1);
  first.reject(offline);
  await Promise.all(edits);
  expect(shown()).toMatchObject({ isPrivate: false, hideValues: true });
  expect(notify).toHaveBeenCalledTimes(1);
});

test('after refused saves the showcase is the last one that the backend has, and can be saved again', async () => {
  const [charizard, pikachu, mew] = [6, 25, 151].map((itemId) => ({ itemId, variant: null }));
  vi.mocked(setShowcase).mockResolvedValueOnce([charizard!]);
  await own.setOwnShowcase([charizard!, mew!]);
  expect(shown()!.showcase).toEqual([charizard]);

  vi.mocked(setShowcase).mockRejectedValue(offline);
  const saves = [own.setOwnShowcase([pikachu!]), own.setOwnShowcase([pikachu!, mew!])];
  expect(shown()!.showcase).toEqual([pikachu, mew]);
  await Promise.all(saves);
  expect(shown()!.showcase).toEqual([charizard]);
  expect(vi.mocked(notify).mock.calls).toEqual([[{ messageKey: 'toasts:social.showcaseFailed' }, 'error']]);
});

test('a read that began before an edit doesn’t bring back the former value', async () => {
  const read = held<OwnSocial>();
  vi.mocked(fetchOwnSocial).mockReturnValueOnce(read.promise);
  const loading = own.loadOwnSocial('ann');
  await own.setOwnSocial({ isPrivate: true });
  own.setOwnSocialLocal({ privateLinkKey: 'new' });
  read.resolve({ ...SETTINGS, privateLinkKey: 'old' });
  await loading;
  expect(shown()).toMatchObject({ isPrivate: true, privateLinkKey: 'new' });
});

test('each user finds their own again, also without a network', async () => {
  await own.setOwnSocial({ isPrivate: true });
  vi.mocked(fetchOwnSocial).mockRejectedValue(offline);
  await own.loadOwnSocial('ben');
  expect([shown(), own.getOwnSocialStatus()]).toEqual([null, 'failed']);
  await own.loadOwnSocial('ann');
  expect(shown()).toMatchObject({ isPrivate: true, notifyHighlights: true });
});
