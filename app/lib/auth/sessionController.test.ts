/*
 * Drives the session controller with hand-made auth events under fake timers and compares the
 * actions it takes, in their order, with the expected words. The stubs in setUp write these words
 * to a log and keep the app's signed-in user apart from the session, so that the two can disagree.
 * Each test sends INITIAL_SESSION first, because the controller ignores a SIGNED_IN that comes
 * before it. An event only takes effect once the timers advance, and reading the log empties it,
 * so that each expectation covers the time since the last one.
 */
import '@app/testing/browser';
import type { Session } from '@supabase/supabase-js';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ProfileGoneError, type AccountProfile } from '@app/services/profile';
import type { PostSignInLinkOutcome } from './postSignInLink';
import { createAuthSessionController } from './sessionController';
import type { AuthSessionDeps, SessionListener } from './sessionDeps';

// Vitest hoists this call above the imports, so modules that import the key-value store get the
// testing module instead.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

const CREATED = '2026-12-24T12:00:00+00:00';
/**
 * Has to count as a network failure: any other error would be recorded and show up in the log as
 * an "error" entry.
 */
const NETWORK = new TypeError('Failed to fetch');

/**
 * The identity was attached at 12:00, before the profile's check at 12:30, so it doesn't count as
 * a new way to sign in, which would make the link blocking.
 */
const sessionOf = (id: string, provider = 'email') =>
  ({
    access_token: `token of ${id}`,
    user: {
      id,
      email: `${id}@cards.example`,
      last_sign_in_at: '2026-12-24T13:00:00Z',
      identities: [{ provider, created_at: CREATED }],
    },
  }) as unknown as Session;

/**
 * With these defaults a load at the start links nothing, while an interactive sign-in by email is
 * let in first and linked in the background. A test that wants the link before the login sets
 * legacy_checked_at to null.
 */
const profileOf = (id: string, known: Partial<AccountProfile> = {}): AccountProfile => ({
  id,
  username: id,
  image: null,
  review_opted_out: false,
  legacy_created_at: null,
  created_at: CREATED,
  legacy_checked_at: '2026-12-24T12:30:00+00:00',
  legacy_email_verified: null,
  firebase_uid: null,
  v3_migrated_at: null,
  v3_migration_status: null,
  currency: 'EUR',
  ...known,
});

const NOTHING_TO_LINK: PostSignInLinkOutcome = { kind: 'linked', link: { status: 'no_legacy_account' } };

/** A controller that logs its actions in words, with the answers that the test gives. */
function setUp(given: Partial<AuthSessionDeps> & { user?: string } = {}) {
  const log: string[] = [];
  const state = { user: given.user };
  let emit: SessionListener = () => {};
  // Joins the name and the arguments with spaces: applyAccountCurrency('ann', 'EUR', 7) is logged
  // as "currency ann EUR 7".
  const note =
    <Arguments extends unknown[]>(name: string) =>
    (...values: Arguments) =>
      void log.push([name, ...values].join(' '));
  const controller = createAuthSessionController({
    isLoggedIn: () => state.user !== undefined,
    subscribe: (listener) => {
      emit = listener;
      return () => {};
    },
    getSession: async () => sessionOf('ann'),
    sessionState: async () => 'none',
    probeSessionState: async () => 'usable',
    fetchProfile: async (id) => profileOf(id),
    postSignInLink: async () => NOTHING_TO_LINK,
    // Makes the sign-ins that the tests send count as made by the user just now; loads from
    // INITIAL_SESSION don't ask for it.
    consumeInteractiveSignIn: () => true,
    runExchange: async () => ({ kind: 'no_firebase_user' }),
    // Only changes the app's user. The SIGNED_OUT event that a real sign-out brings has to be sent
    // by the test.
    logout: async () => {
      log.push('logout');
      state.user = undefined;
      return true;
    },
    clearPendingIdentity: () => {},
    login: ({ id }) => {
      log.push(`login ${id}`);
      state.user = id;
    },
    markFirstListPending: note('first list'),
    v3ProofPending: () => false,
    recoveryClaimPending: () => false,
    clearV3ProofPending: () => {},
    loggedOut: () => {
      log.push('logged out');
      state.user = undefined;
    },
    askToSignIn: note('ask to sign in'),
    toast: note('toast'),
    emitFetchFailed: () => {},
    recordError: note('error'),
    currencyMark: () => 7,
    applyAccountCurrency: note('currency'),
    setSignInPending: (isPending) => void (lock.held = isPending),
    slowSignInNotice: () => () => {},
    ...given,
  });
  const lock = { held: false };
  controller.start();
  return {
    controller,
    lock,
    // Advancing by 0 ms runs the step that the controller defers with setTimeout, and the promises
    // that are ready after it.
    async event(...event: Parameters<SessionListener>) {
      emit(...event);
      await vi.advanceTimersByTimeAsync(0);
    },
    /** The actions since the last call. */
    seen: () => log.splice(0),
  };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a new user is let in once the older accounts have been searched, and is to get a first list', async () => {
  let finish: (outcome: PostSignInLinkOutcome) => void;
  const { event, seen, lock } = setUp({
    fetchProfile: async (id) => profileOf(id, { legacy_checked_at: null }),
    postSignInLink: () => new Promise((resolve) => (finish = resolve)),
  });
  await event('INITIAL_SESSION', null);
  await event('SIGNED_IN', sessionOf('ann'));
  // The profile has loaded, but the link hasn't answered: nobody is logged in, and the buttons
  // stay busy.
  expect([seen(), lock.held]).toEqual([[], true]);
  finish!(NOTHING_TO_LINK);
  await vi.advanceTimersByTimeAsync(0);
  expect([seen(), lock.held]).toEqual([['first list ann', 'currency ann EUR 7', 'login ann'], false]);
});

test('a start without a network changes nothing for whoever is signed in, and catches up later', async () => {
  const fetchProfile = vi.fn<AuthSessionDeps['fetchProfile']>(async () => Promise.reject(NETWORK));
  const { event, seen, controller } = setUp({ user: 'ann', fetchProfile });
  await event('INITIAL_SESSION', sessionOf('ann'));
  // The timer set for 5 s does fire, but it reloads nothing while somebody is signed in; hence a
  // single fetch in 60 s.
  await vi.advanceTimersByTimeAsync(60_000);
  expect([seen(), fetchProfile.mock.calls.length]).toEqual([[], 1]);
  fetchProfile.mockImplementation(async (id) => profileOf(id));
  controller.onForeground();
  await vi.advanceTimersByTimeAsync(0);
  expect(seen()).toEqual(['currency ann EUR 7', 'login ann', 'first list ann']);
  await event('TOKEN_REFRESHED', sessionOf('ann'));
  // The successful load has cleared the wish for a retry, so a refreshed token no longer starts a
  // load.
  expect(seen()).toEqual([]);
});

test('nobody gets a first list while those of their older account are still to come', async () => {
  const older = { firebase_uid: 'older', v3_migration_status: null };
  // A known firebase_uid without the status "migrated" means that lists may still arrive, which
  // rules out the mark for a first list.
  const { event, seen } = setUp({ user: 'ann', fetchProfile: async (id) => profileOf(id, older) });
  await event('INITIAL_SESSION', sessionOf('ann'));
  expect(seen()).toEqual(['currency ann EUR 7', 'login ann']);
});

test('who could not be loaded is tried again, ever more patiently, and told once', async () => {
  const tries: number[] = [];
  const start = Date.now();
  const { event, seen, controller } = setUp({
    fetchProfile: () => {
      tries.push(Date.now() - start);
      return Promise.reject(NETWORK);
    },
  });
  await event('INITIAL_SESSION', sessionOf('ann'));
  await vi.advanceTimersByTimeAsync(100_000);
  // The pauses are 5, 10, 20, 30 and 30 s: they double until 40 s would exceed the limit. Their
  // sums are the times of the tries.
  expect(tries).toEqual([0, 5000, 15_000, 35_000, 65_000, 95_000]);
  expect(seen()).toEqual(['toast toasts:general.connectionError']);
  controller.dispose();
  await vi.advanceTimersByTimeAsync(60_000);
  // The next try was due at 125 s; the clock now stands at 160 s, so it is the disposal that
  // prevented it.
  expect(tries).toHaveLength(6);
});

test.each<[string, string | undefined, string[]]>([
  ['somebody', 'ann', ['toast toasts:authErrors.sessionExpired', 'logout']],
  ['nobody', undefined, []],
])('without a session %s is signed out at the start', async (_, user, expected) => {
  const { event, seen } = setUp({ user });
  await event('INITIAL_SESSION', null);
  expect(seen()).toEqual(expected);
});

test('a session that no longer opens the account ends only when the backend says so', async () => {
  const gone = () => Promise.reject(new ProfileGoneError('no users row'));
  for (const [state, expected] of [
    ['none', ['toast toasts:authErrors.sessionExpired', 'logout']],
    ['refresh_failed', []],
  ] as const) {
    // A refresh that failed proves nothing about the session, so the signed-in user keeps it and,
    // as with a missing network, isn't told.
    const { event, seen } = setUp({ user: 'ann', fetchProfile: gone, probeSessionState: async () => state });
    await event('INITIAL_SESSION', sessionOf('ann'));
    expect(seen()).toEqual(expected);
  }
});

test('a session that the backend has ended asks its user to sign in again', async () => {
  const { event, seen, controller } = setUp({ user: 'ann' });
  await event('INITIAL_SESSION', sessionOf('ann'));
  // Drops the entries of the login, which aren't the subject here.
  seen();
  controller.onSessionEnded();
  await event('SIGNED_OUT', null);
  controller.onSessionEnded();
  await vi.advanceTimersByTimeAsync(0);
  // By the time of SIGNED_OUT the logout has already removed the user, so neither that event nor
  // the second report adds another message.
  expect(seen()).toEqual(['toast toasts:authErrors.sessionExpired', 'logout', 'ask to sign in']);
});

test('what a sign-out or the next user has overtaken is dropped', async () => {
  const answers = new Map<string, () => void>();
  const { event, seen, lock } = setUp({
    fetchProfile: (id) => new Promise((resolve) => answers.set(id, () => resolve(profileOf(id)))),
  });
  await event('INITIAL_SESSION', null);
  await event('SIGNED_IN', sessionOf('ann'));
  await event('SIGNED_OUT', null);
  expect(lock.held).toBe(false);
  await event('SIGNED_IN', sessionOf('ben'));
  answers.get('ann')!();
  await vi.advanceTimersByTimeAsync(0);
  // Ann's late answer belongs to an older generation. It must neither log her in nor release the
  // buttons, which now wait for Ben's load.
  expect([seen(), lock.held]).toEqual([[], true]);
  answers.get('ben')!();
  await vi.advanceTimersByTimeAsync(0);
  // Entry 0 is the currency. The link runs in the background after the login and may add entries
  // behind it, but it doesn't keep the buttons busy.
  expect([seen()[1], lock.held]).toEqual(['login ben', false]);
});

test('an account that may turn out to be another one is held back for two failed searches', async () => {
  const postSignInLink = vi.fn(async (): Promise<PostSignInLinkOutcome> => ({
    kind: 'retry',
    code: 'network',
  }));
  const { event, seen, controller } = setUp({
    fetchProfile: async (id) => profileOf(id, { legacy_checked_at: null }),
    postSignInLink,
    // Retries take the session from here and not from the event. With an email identity no switch
    // would be possible, and the second attempt at 5 s would already let the user in.
    getSession: async () => sessionOf('ann', 'google'),
  });
  await event('INITIAL_SESSION', null);
  await event('SIGNED_IN', sessionOf('ann', 'google'));
  // Attempts fail at 0 s and 5 s, and the third is due after another 10 s, at 15 s. Until then
  // only the first failure has been told.
  await vi.advanceTimersByTimeAsync(14_999);
  expect(seen()).toEqual(['toast toasts:general.connectionError']);
  await vi.advanceTimersByTimeAsync(1);
  // The third failure reaches the limit, so the user is let in. No first list is marked, since the
  // search has found out nothing yet.
  expect(seen()).toEqual(['currency ann EUR 7', 'login ann']);
  controller.onForeground();
  await vi.advanceTimersByTimeAsync(0);
  // Three attempts came from the timer, the fourth from the return to the foreground, because the
  // link was still owed.
  expect(postSignInLink).toHaveBeenCalledTimes(4);
});
