import '@app/testing/browser';
import { runSaga } from 'redux-saga';
import { beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import { setRegion } from '@app/actions/collectionActions';
import { logOut, requestLogin } from '@app/actions/loginActions';
import { setHasRated } from '@app/actions/reviewActions';
import { notify } from '@app/lib/notices';
import { setReviewOptedOut } from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import type { AppAction } from './handle';
import { safeWorker } from './safeWorker';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));
vi.mock('@app/services/userData', async (original) => ({
  ...(await original<typeof import('@app/services/userData')>()),
  setReviewOptedOut: vi.fn(async () => {}),
  // This request never ends, so that no sync does.
  fetchContainers: () => new Promise(() => {}),
}));

// The workers' other requests to the backend never end either.
vi.mock('@app/lib/supabase', async (original) => ({
  ...(await original<typeof import('@app/lib/supabase')>()),
  supabase: () => new Promise(() => {}),
}));

keyValueStore().set(
  'persist:root',
  JSON.stringify({
    listReducer: { region: 'zh' },
    cardScannerReducer: { settings: { filterSet: 'set:Base:1' } },
  }),
);
const { startWorkers, store } = await import('./index');

beforeEach(() => vi.clearAllMocks());

test('a worker that fails tells the user once, and answers the next command', () => {
  const seen: string[] = [];
  const worker = safeWorker(({ type }: { type: string }) => {
    seen.push(type);
    throw new Error(type);
  });
  runSaga({}, worker, { type: 'first' });
  runSaga({}, worker, { type: 'second' });
  expect(seen).toEqual(['first', 'second']);
  expect(vi.mocked(notify).mock.calls).toEqual(
    seen.map(() => ['Something went wrong. Please try again.', 'error']),
  );
  expect(recordErrorOnce).toHaveBeenCalledTimes(2);
});

test("another region clears the scanner's set from the first moment on, the same or a stored one does not", () => {
  const filterAfter = (action: AppAction) => {
    store.dispatch(action);
    return store.getState().cardScannerReducer.settings.filterSet;
  };
  expect(filterAfter(setRegion('zh'))).toBe('set:Base:1');
  expect(filterAfter(setRegion('jp'))).toBe('');
});

test('a rating is told to the account, and a lost network to the app', async () => {
  await startWorkers();
  store.dispatch(setHasRated());
  expect(setReviewOptedOut).not.toHaveBeenCalled();

  store.dispatch(requestLogin({ uid: 'anna', username: 'anna' }));
  vi.mocked(setReviewOptedOut).mockRejectedValueOnce(new TypeError('Failed to fetch'));
  store.dispatch(setHasRated());
  await vi.waitFor(() => expect(store.getState().tempReducer.offline).toBe(true));
  expect(setReviewOptedOut).toHaveBeenCalledWith('anna');
  expect(recordErrorOnce).not.toHaveBeenCalled();
  store.dispatch(logOut());
});
