/*
 * Checks what widgetStorage makes of stored values, good and bad, and when two choices count as
 * the same. The tests put raw text straight into the store under the real keys, then read it
 * through the getters. They share that store, so each sets the keys it depends on.
 */
import { expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import { defaultConfig, sameConfig } from './records';
import { widgetStorage } from './storage';

// Vitest lifts this above the imports, so storage.ts already gets the test store when it opens its
// own on loading.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

const store = keyValueStore('widgets');

// The last column says whether the choice comes back unchanged or as null. An unknown theme
// doesn't spoil a choice, since isWidgetConfig leaves the theme unchecked and themeOf later treats
// it as "system".
test.each([
  ['a list', { kind: 'portfolio', listId: 5 }, true],
  ['an id as a text', { kind: 'portfolio', listId: '5' }, false],
  ['an id that no number holds', { kind: 'card', itemId: 2 ** 53 }, false],
  ['the region of links', { kind: 'movers', source: 'market', region: 'all' }, false],
  ['no region at all', { kind: 'movers', source: 'my' }, false],
  ['a theme that there is not', { kind: 'watchlist', watchlistId: null, theme: 'blue' }, true],
  ['another kind', { kind: 'clock' }, false],
  ['nothing', null, false],
])('a stored choice of %s', (_, config, isRead) => {
  store.set('config:1', JSON.stringify(config));
  expect(widgetStorage.getConfig(1)).toEqual(isRead ? config : null);
});

test('what is broken counts as absent', () => {
  // The text breaks off in the middle, so it can't be parsed as JSON.
  for (const key of ['display', 'options', 'pendingPin', 'config:1', 'payload:1'])
    store.set(key, '{"lists":');
  expect([
    widgetStorage.getDisplay(),
    widgetStorage.getOptions(),
    widgetStorage.getPendingPin(),
    widgetStorage.getConfig(1),
    widgetStorage.getPayload(1),
  ]).toEqual([null, null, null, null, null]);
  store.set('options', '{"lists":[{"id":1,"name":"Binder"}]}');
  expect(widgetStorage.getOptions()).toEqual({ lists: [{ id: 1, name: 'Binder' }], watchlists: [] });
});

test('a card waits ten minutes for its widget', () => {
  const pin = { itemId: 7, name: 'Otter', setName: 'Rivers', number: '7' };
  // Stored at 1000 with a limit of 600,000 ms, the card is last found at 601,000. A time before
  // 1000, as after the clock was set back, finds nothing.
  widgetStorage.setPendingPin(pin, 1000);
  expect(widgetStorage.getPendingPin(601_000)).toEqual(pin);
  expect(widgetStorage.getPendingPin(601_001)).toBeNull();
  expect(widgetStorage.getPendingPin(999)).toBeNull();
});

test('two widgets show the same if their choices are the same', () => {
  expect(sameConfig({ kind: 'card', itemId: 7, theme: 'dark' }, { kind: 'card', itemId: 7 })).toBe(true);
  // Both ids are null, so only the kind tells these two apart.
  expect(sameConfig({ kind: 'portfolio', listId: null }, { kind: 'watchlist', watchlistId: null })).toBe(
    false,
  );
  expect(
    sameConfig(defaultConfig('VarnelleMoversProvider'), { kind: 'movers', source: 'market', region: 'en' }),
  ).toBe(false);
});
