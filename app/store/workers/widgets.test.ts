import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import { userDataWriteConfirmed } from '@app/actions/collectionActions';
import { setLanguage } from '@app/actions/languageActions';
import { logOut, requestLogin, setCurrency } from '@app/actions/loginActions';
import { currencyEntry } from '@app/lib/currency';
import { widgetStorage } from '@app/lib/widgets/storage';
import { ensureWidgetToken, rotateWidgetToken } from '@app/lib/widgets/token';

const { redraw, asked } = vi.hoisted(() => ({
  redraw: vi.fn(async () => {}),
  asked: [] as { procedure: string; answer: (token: string) => void }[],
}));

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));
vi.mock('@platform/files', async (original) => ({
  ...(await original<typeof import('@platform/files')>()),
  deleteFile: async () => {},
}));
vi.mock('@platform/widgetHost', () => ({ widgetHost: { isThere: true, redraw } }));
vi.mock('@app/lib/supabase', async (original) => ({
  ...(await original<typeof import('@app/lib/supabase')>()),
  supabase: async () => ({
    rpc: (procedure: string) =>
      new Promise((resolve) => asked.push({ procedure, answer: (data) => resolve({ data, error: null }) })),
  }),
}));
vi.mock('@app/services/userData', async (original) => ({
  ...(await original<typeof import('@app/services/userData')>()),
  // This request never ends, so that no sync does.
  fetchContainers: () => new Promise(() => {}),
}));

const { startWorkers, store } = await import('../index');
await startWorkers();

/** The next request for a widget token. */
const question = (procedure = 'get_or_create_widget_token') =>
  vi.waitFor(() => {
    const index = asked.findIndex((each) => each.procedure === procedure);
    if (index < 0) throw new Error(`nobody asked for ${procedure}`);
    return asked.splice(index, 1)[0]!;
  });
const settled = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  store.dispatch(logOut());
  asked.length = 0;
  redraw.mockClear();
});

test('a user gets a token, and leaves nothing behind', async () => {
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  (await question()).answer('key of ann');
  await vi.waitFor(() => expect(redraw).toHaveBeenCalledTimes(4));
  expect([widgetStorage.getToken(), widgetStorage.getTokenUserId()]).toEqual(['key of ann', 'ann']);

  widgetStorage.setPayload(5, { config: { kind: 'portfolio', listId: null }, json: '{"valueText":"$600"}' });
  store.dispatch(logOut());
  const widgets = keyValueStore('widgets');
  const kept = widgets.keys().map((key) => [key, widgets.getText(key)]);
  expect(kept.map(([key]) => key).sort()).toEqual(['display', 'language', 'options']);
  expect(widgetStorage.getOptions()).toEqual({ lists: [], watchlists: [] });
  expect(redraw).toHaveBeenCalledTimes(8);
});

test('a token that comes after its user has left is thrown away', async () => {
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  const late = await question();
  const rotation = rotateWidgetToken();
  const lateRotation = await question('rotate_widget_token');
  store.dispatch(logOut());
  late.answer('key of ann');
  lateRotation.answer('new key of ann');
  expect(await rotation).toBe(false);
  expect(widgetStorage.getToken()).toBeNull();
});

test('a renewed token is not overwritten by the one it replaced', async () => {
  const asking = ensureWidgetToken('ann');
  const slow = await question();
  const rotation = rotateWidgetToken();
  (await question('rotate_widget_token')).answer('new key');
  expect(await rotation).toBe(true);
  slow.answer('old key');
  expect(await asking).toBeNull();
  expect(widgetStorage.getToken()).toBe('new key');
});

test('a burst of changes is told once, as the user reads', async () => {
  vi.useFakeTimers();
  store.dispatch(setCurrency({ ...currencyEntry('EUR'), rate: 0.9 }));
  store.dispatch(setLanguage('zh-TW'));
  for (let change = 0; change < 5; change++) {
    vi.advanceTimersByTime(500);
    store.dispatch(userDataWriteConfirmed());
  }
  vi.advanceTimersByTime(1999);
  expect(redraw).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  vi.useRealTimers();
  await settled();
  expect(redraw).toHaveBeenCalledTimes(4);
  expect(widgetStorage.getLanguage()).toBe('zh-TW');
  expect(widgetStorage.getDisplay()).toEqual({
    ...{ symbol: '€', rate: 0.9, code: 'EUR', numberLocale: 'de-DE', preferLocalNames: true },
  });
});
