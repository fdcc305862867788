/*
 * Holds the addresses and links of widgets to each other in both directions. The first tables feed
 * paths to parseWidgetUrl and expect a link or null; the last turns a stored choice into a link,
 * writes it as an address and parses it again. A new kind of link needs a row in both directions.
 */
import { expect, test } from 'vitest';
import { linkForConfig, parseWidgetUrl, widgetUrl } from './links';

// Slashes at either end and whatever follows ? or # make no difference: "/list/42?x=1#y" still
// gives list 42.
test.each([
  ['list/all/', { kind: 'list', listId: null }],
  ['/list/42?x=1#y', { kind: 'list', listId: 42 }],
  ['card/7', { kind: 'card', itemId: 7 }],
  ['movers/my', { kind: 'movers', source: 'my' }],
  ['movers/market/all', { kind: 'movers', source: 'market', region: null }],
  ['movers/market/jp', { kind: 'movers', source: 'market', region: 'jp' }],
  ['watchlist/9', { kind: 'watchlist', watchlistId: 9 }],
  ['login', { kind: 'login' }],
  ['open', { kind: 'open' }],
])('%s is understood', (path, link) => {
  expect(parseWidgetUrl(`varnelle://widget/${path}`)).toEqual(link);
});

// An id is plain digits without a leading zero, at most 16 of them, so 007, 1e3 and the 17-digit
// number fail. A piece too many is refused as well, not ignored.
test.each([
  ...['', 'list', 'list/0', 'list/007', 'list/42/x', 'list/12345678901234567', 'card/all', 'card/1e3'],
  ...['movers', 'movers/market', 'movers/market/us', 'movers/market/en/x', 'movers/my/x', 'login/x', 'else'],
])('"%s" is refused', (path) => {
  expect(parseWidgetUrl(`varnelle://widget/${path}`)).toBeNull();
});

// The prefix is compared with its case, and values that aren't strings give null instead of
// throwing.
test.each(['VARNELLE://WIDGET/open', 'https://varnelle.example/widget/open', undefined, 5])(
  '%s is none of them',
  (value) => expect(parseWidgetUrl(value)).toBeNull(),
);

test.each([
  [{ kind: 'portfolio', listId: null }, 'list/all'],
  [{ kind: 'portfolio', listId: 42 }, 'list/42'],
  [{ kind: 'movers', source: 'my', region: 'en' }, 'movers/my'],
  [{ kind: 'movers', source: 'market', region: null }, 'movers/market/all'],
  [{ kind: 'movers', source: 'market', region: 'zh' }, 'movers/market/zh'],
  [{ kind: 'card', itemId: null }, 'open'],
  [{ kind: 'card', itemId: 7 }, 'card/7'],
  [{ kind: 'watchlist', watchlistId: 9 }, 'watchlist/9'],
] as const)('a tap on %j leads to %s', (config, path) => {
  const url = widgetUrl(linkForConfig(config));
  expect(url).toBe(`varnelle://widget/${path}`);
  // Parsing must give back the very link that was written, or a tap would lead elsewhere.
  expect(parseWidgetUrl(url)).toEqual(linkForConfig(config));
});
