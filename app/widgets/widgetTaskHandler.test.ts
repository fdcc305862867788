/*
 * Runs the real task handler and the real widget storage against a fake home screen, a fake
 * key-value store and a fake `fetch`. `answer` sends one event through the handler and returns
 * every drawing it showed, in order, as JSON text to search in. The tests share widget 5, the list
 * of placed widgets and the storage, so `beforeEach` has to put all of them back. Changes that
 * happen during a request are played by doing them inside the fake `fetch`, before it returns.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '@app/testing/browser';
import type { Drawing, WidgetAction, WidgetInfo } from '@platform/widgetHost';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
/**
 * Vitest lifts `vi.mock` above the imports, so whatever its factories use has to be lifted as
 * well.
 */
const { placed, redraw } = vi.hoisted(() => ({ placed: [] as unknown[], redraw: vi.fn() }));
vi.mock('@platform/widgetHost', () => ({ widgetHost: { widgets: () => placed, redraw } }));

import { widgetStorage } from '@app/lib/widgets/storage';
import german from '@app/locales/de/common.json';
import { buildWidgetRepresentation, widgetTaskHandler } from './widgetTaskHandler';

const ask = vi.fn<typeof fetch>();
vi.stubGlobal('fetch', ask);

const WIDGET: WidgetInfo = {
  ...{ widgetId: 5, widgetName: 'VarnellePortfolioProvider' },
  ...{ width: 110, height: 110, fontScale: 1 },
};
/**
 * Has the same id as the portfolio widget, so clearing entry 5 resets both.
 */
const CARD = { ...WIDGET, widgetName: 'VarnelleCardProvider' };

const worth = (valueText: string, asOf = new Date().toISOString()) =>
  Response.json({
    success: true,
    type: 'portfolio',
    valueText,
    listName: null,
    change: null,
    chart: null,
    asOf,
  });

/** All texts of a drawing, among its other properties. */
const words = (drawing: Drawing) => JSON.stringify(drawing);

/**
 * The length of the result matters too: two drawings mean that a cached one came before the fresh
 * one.
 */
async function answer(action: WidgetAction, widgetInfo = WIDGET) {
  const shown: string[] = [];
  await widgetTaskHandler({ ...action, widgetInfo }, (drawing) => shown.push(words(drawing)));
  return shown;
}

beforeEach(() => {
  ask.mockReset();
  redraw.mockReset();
  // Refills the same array, because the mocked host holds on to it. A new array would never reach
  // the handler.
  placed.splice(0, placed.length, WIDGET);
  widgetStorage.clearEntry(5);
  widgetStorage.clearPendingPin();
  widgetStorage.setToken('key');
});

test('the last answer shows at once, is enough for another size, and says its age when there is no new one', async () => {
  ask.mockResolvedValueOnce(worth('$10', new Date(Date.now() - 5 * 60_000).toISOString()));
  expect(await answer({ action: 'WIDGET_ADDED' })).toEqual([expect.stringContaining('$10')]);
  // One drawing and still one request: a resize with a usable cache ends after the cached drawing.
  expect(await answer({ action: 'WIDGET_RESIZED' })).toEqual([expect.stringContaining('$10')]);
  expect(ask).toHaveBeenCalledTimes(1);

  ask.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  const [first, second] = await answer({ action: 'WIDGET_UPDATE' });
  // The first drawing comes from the cache before the request is tried, so it is not marked as
  // stale although its data is 5 minutes old. Only the second, drawn after the failure, says its
  // age.
  expect(first).not.toContain('Updated');
  expect(second).toMatch(/\$10.*Updated 5m ago/);
});

test('what is deleted or signed out does not come back with another size', async () => {
  ask.mockResolvedValueOnce(worth('$10'));
  await answer({ action: 'WIDGET_UPDATE' });
  // Answers every request, not just one: the first 404 clears the cache, so the resize below has
  // nothing to show and asks again. Each call makes a new `Response`, since a body can be read
  // only once.
  ask.mockImplementation(async () => Response.json({ state: 'list_missing' }, { status: 404 }));
  await answer({ action: 'WIDGET_UPDATE' });
  expect(await answer({ action: 'WIDGET_RESIZED' })).toEqual([
    expect.stringContaining('no longer available'),
  ]);

  widgetStorage.setToken(null);
  expect(await answer({ action: 'WIDGET_UPDATE' })).toEqual([expect.stringContaining('Log in')]);
});

test('nothing is kept of an answer whose user, choice or widget is gone when it comes', async () => {
  // Runs `work` while the request is under way, after the handler has read the token and the
  // configuration but before it checks them again.
  const meanwhile = (work: () => void) =>
    ask.mockImplementationOnce(async () => {
      work();
      return worth('$10');
    });

  meanwhile(() => widgetStorage.setToken(null));
  expect(words(await buildWidgetRepresentation(WIDGET))).toContain('Log in');
  expect(widgetStorage.getPayload(5)).toBeNull();

  widgetStorage.setToken('key');
  // The changed choice makes the handler start over, so the first answer is dropped and the second
  // request brings $3.
  meanwhile(() => widgetStorage.setConfig(5, { kind: 'portfolio', listId: 3 }));
  ask.mockResolvedValueOnce(worth('$3'));
  expect(words(await buildWidgetRepresentation(WIDGET))).toContain('$3');
  expect(widgetStorage.getPayload(5)?.config).toEqual({ kind: 'portfolio', listId: 3 });

  widgetStorage.clearEntry(5);
  // The widget is no longer placed when the answer comes: it is still drawn, but not stored.
  meanwhile(() => placed.splice(0));
  await buildWidgetRepresentation(WIDGET);
  expect(widgetStorage.getPayload(5)).toBeNull();
});

test('a widget that the card screen offered shows that card, unless it already has one', async () => {
  const pin = (itemId: unknown) =>
    answer({ action: 'WIDGET_CLICK', clickAction: 'WIDGET_PINNED', clickActionData: { itemId } }, CARD);
  // None of these is a valid item id, so the handler returns before it writes a configuration.
  for (const nothing of ['0', '12a', 1.5]) await pin(nothing);
  expect(widgetStorage.getConfig(5)).toBeNull();
  widgetStorage.setPendingPin({ itemId: 123, name: '', setName: '', number: '' });
  await pin('123');
  expect(widgetStorage.getConfig(5)).toEqual({ kind: 'card', itemId: 123 });
  expect(widgetStorage.getPendingPin()).toBeNull();
  expect(redraw).toHaveBeenCalledWith(CARD.widgetName, 5);
  // The widget already shows card 123, so a later pin must not replace it.
  await pin(9);
  expect(widgetStorage.getConfig(5)).toEqual({ kind: 'card', itemId: 123 });
});

test('a widget placed before the app was ever open speaks the language of the phone', async () => {
  vi.stubGlobal('navigator', { languages: ['de-DE'] });
  widgetStorage.setToken(null);
  const { signedOut } = german.components.widgets;
  expect(await answer({ action: 'WIDGET_UPDATE' })).toEqual([expect.stringContaining(signedOut)]);
});
