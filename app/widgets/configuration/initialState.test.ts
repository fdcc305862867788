/*
 * Checks the state in which the configuration screen opens for given pins, configurations and
 * payloads. Each test fills the storage through `widgetStorage` and compares what `initialState`
 * returns. The store is emptied before each one, since they all use widget 1.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import { widgetStorage } from '@app/lib/widgets/storage';
import { initialState } from './initialState';

// Vitest lifts this above the imports, so `widgetStorage` gets the replaced store as well.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

const PIN = { itemId: 7, name: 'Otter', setName: 'Tidepool', number: '7/20' };
const LISTS = [{ id: 5, name: 'Binder' }];

beforeEach(() => {
  const store = keyValueStore('widgets');
  for (const key of store.keys()) store.remove(key);
});

const card = () => initialState(1, 'VarnelleCardProvider', [], []);

test('a new card widget begins with the card that waits for it', () => {
  expect(card()).toEqual({ config: { kind: 'card', itemId: null }, fallback: null });
  widgetStorage.setPendingPin({ ...PIN, name: '' });
  expect(card()).toEqual({ config: { kind: 'card', itemId: 7 }, fallback: { ...PIN, name: '#7' } });
  // Set 600,001 ms back, the pin is too old to be offered, and the screen opens without a card.
  widgetStorage.setPendingPin(PIN, Date.now() - 600_001);
  expect(card().fallback).toBeNull();
});

test('a chosen card is called as it was last seen, if it was', () => {
  const config = { kind: 'card', itemId: 8 } as const;
  widgetStorage.setConfig(1, config);
  widgetStorage.setPendingPin(PIN);
  // The pin is for card 7 and the chosen card is 8, so the pin lends it no name.
  const unknown = { itemId: 8, name: '#8', setName: '', number: '' };
  expect(card()).toEqual({ config, fallback: unknown });
  // Broken JSON and a payload of card 9 both leave the name unknown, and neither throws.
  for (const json of ['{', '{"type":"card","itemId":9,"name":"Heron"}']) {
    widgetStorage.setPayload(1, { config, json });
    expect(card().fallback).toEqual(unknown);
  }
  widgetStorage.setPayload(1, {
    config,
    json: '{"type":"card","itemId":8,"name":"Heron","setName":"Cliffs"}',
  });
  expect(card().fallback).toEqual({ ...unknown, name: 'Heron', setName: 'Cliffs' });
});

test('a list that is gone gives way to all lists, unless no list is known', () => {
  widgetStorage.setConfig(1, { kind: 'portfolio', listId: 6, theme: 'dark' });
  // Only list 5 exists in `LISTS`, so 6 becomes `null` there; the theme has to survive that.
  const chosen = (lists: typeof LISTS) => initialState(1, 'VarnellePortfolioProvider', lists, []).config;
  expect(chosen(LISTS)).toEqual({ kind: 'portfolio', listId: null, theme: 'dark' });
  expect(chosen([])).toEqual({ kind: 'portfolio', listId: 6, theme: 'dark' });
});
