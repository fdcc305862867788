/*
 * Checks, row by row, which tab, inner screen and parameters navigationFor picks for a widget
 * link. Three contexts built on one another play a full member, a signed-in user without a
 * username and a guest, and one shared assertion compares the target with its row.
 */
import { expect, test } from 'vitest';
import type { WidgetLink } from '@app/lib/widgets/links';
import { navigationFor, type WidgetContext } from './widgetTargets';

const member: WidgetContext = {
  isLoggedIn: true,
  isReady: true,
  region: 'zh',
  // Only list 4 and watchlist 6 exist here, so 5 and 7 in the table play deleted ones. The ids are
  // strings because navigationFor converts the link's numbers before it asks.
  hasList: (id) => id === '4',
  hasWatchlist: (id) => id === '6',
};
const nameless = { ...member, isReady: false };
/**
 * Built on nameless, so that isReady is false as well: being ready includes being signed in.
 */
const guest = { ...nameless, isLoggedIn: false };

const market = { kind: 'movers', source: 'market' } as const;

// The last two columns are optional. A row without a screen expects a target with no params at
// all; a row without params has only its screen compared.
test.each<[string, WidgetLink, WidgetContext, string, string?, object?]>([
  ['a list', { kind: 'list', listId: 4 }, member, 'UserTab', 'CollectionList', { listId: '4' }],
  ['a deleted list', { kind: 'list', listId: 5 }, member, 'UserTab', 'User'],
  ['all lists', { kind: 'list', listId: null }, member, 'UserTab', 'User'],
  ["a guest's list", { kind: 'list', listId: 4 }, guest, 'UserTab', 'AuthStack', { screen: 'Login' }],
  ['a list before there is a username', { kind: 'list', listId: 4 }, nameless, 'UserTab'],
  ["a guest's card", { kind: 'card', itemId: 7 }, guest, 'SetsTab', 'Card', { itemId: '7' }],
  ['the whole market', { ...market, region: null }, guest, 'SetsTab', 'MarketMovers', { region: 'zh' }],
  ['one market', { ...market, region: 'jp' }, member, 'SetsTab', 'MarketMovers', { region: 'jp' }],
  ['own movers', { kind: 'movers', source: 'my' }, member, 'UserTab', 'User'],
  [
    'a watchlist',
    { kind: 'watchlist', watchlistId: 6 },
    member,
    'UserTab',
    'Watchlist',
    { watchlistId: '6' },
  ],
  ['a deleted watchlist', { kind: 'watchlist', watchlistId: 7 }, member, 'UserTab', 'Watchlists'],
  [
    "a guest's watchlist",
    { kind: 'watchlist', watchlistId: 6 },
    guest,
    'UserTab',
    'AuthStack',
    { screen: 'Login' },
  ],
  ['the app', { kind: 'open' }, member, 'SetsTab'],
])('%s leads to the right place', (_, link, context, tab, screen, params) => {
  const target = navigationFor(link, context);
  expect(target.screen).toBe(tab);
  if (screen) expect(target.params).toMatchObject({ screen, ...(params && { params }) });
  else expect(target.params).toBeUndefined();
});
