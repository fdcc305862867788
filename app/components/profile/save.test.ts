/*
 * Tests how an edited name or photo reaches the store, and what becomes of answers that arrive
 * once somebody else is signed in. The profile services are mocked, so each test scripts the
 * backend's answer, calls the function under test and then reads name and photo back from the
 * store. Before each test the user mira signs in with a known name and no photo.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { requestLogin } from '@app/actions/loginActions';
import { notify } from '@app/lib/notices';
import { updateUsername, uploadAvatar, type UsernameAnswer } from '@app/services/profile';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));
vi.mock('@app/services/profile', () => ({ updateUsername: vi.fn(), uploadAvatar: vi.fn() }));

const { store } = await import('@app/store');
const { savePhoto, saveUsername } = await import('./save');

const signIn = (uid: string) => store.dispatch(requestLogin({ uid, username: `${uid}-name`, photoURL: '' }));
const account = () => {
  const { username, photoURL } = store.getState().loginReducer;
  return { username, photoURL };
};

beforeEach(() => {
  vi.clearAllMocks();
  signIn('mira');
});

// An accepted name is stored as the backend spells it: mira_2 is sent, Mira_2 is kept. Every other
// answer leaves the old name in place.
test.each<[UsernameAnswer, boolean | string, string]>([
  [{ kind: 'ok', username: 'Mira_2' }, true, 'Mira_2'],
  [{ kind: 'invalid' }, 'min_chars', 'mira-name'],
  [{ kind: 'taken' }, 'taken', 'mira-name'],
  [{ kind: 'error', messageKey: 'toasts:general.connectionError' }, false, 'mira-name'],
])('a name that the backend answers with %o', async (answer, result, username) => {
  vi.mocked(updateUsername).mockResolvedValue(answer);
  expect(await saveUsername('mira_2')).toBe(result);
  expect(account().username).toBe(username);
});

test('answers that come after another user has signed in are no longer theirs', async () => {
  // The other user signs in while the request is under way, so the uid no longer matches the one
  // that saveUsername noted at its start.
  vi.mocked(updateUsername).mockImplementation(async (username) => {
    signIn('noor');
    return { kind: 'ok', username };
  });
  await saveUsername('mira_2');
  vi.mocked(uploadAvatar).mockResolvedValue('avatars/mira/1.jpg');
  await savePhoto('mira', new File([], 'photo.jpg'));
  vi.mocked(uploadAvatar).mockRejectedValue(new Error('too slow'));
  await savePhoto('mira', new File([], 'photo.jpg'));
  expect(account()).toEqual({ username: 'noor-name', photoURL: '' });
  expect(notify).not.toHaveBeenCalled();

  // The counterpart: noor is the signed-in user, so the photo is stored. The path is resolved to a
  // URL first, hence the match on its end alone.
  vi.mocked(uploadAvatar).mockResolvedValue('avatars/noor/1.jpg');
  await savePhoto('noor', new File([], 'photo.jpg'));
  expect(account().photoURL).toMatch(/avatars\/noor\/1\.jpg$/);
});
