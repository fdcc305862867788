/*
 * Runs `destinationOf` over a table of notification payloads, each time as the user `me`, and
 * compares the result with the expected navigation target. The rows cover parameters given as JSON
 * text and as an object, screens that open directly, and those that open inside a tab. A row that
 * expects `undefined` stands for a notification that opens nothing.
 */
import { expect, test, vi } from 'vitest';
import { insideTab } from '@app/navigation/routes';
import { destinationOf } from './destination';

// The row with `{` makes `JSON.parse` throw, and the parser hands that error to `recordErrorOnce`.
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));

const inSocialTab = (...target: [string, object?]) => ({
  name: 'Tabs',
  params: insideTab('FriendsTab', ...(target as ['Trades'])),
});

test.each<[string, object | null, object | undefined]>([
  ['a set', { screen: 'Set', params: '{"setId":4}' }, { name: 'Set', params: { setId: 4 } }],
  ['what doesn’t parse', { screen: 'Set', params: '{' }, { name: 'Set', params: undefined }],
  ['a list of parameters', { screen: 'Set', params: '["setId"]' }, { name: 'Set', params: undefined }],
  ['one’s own tab', { screen: 'User', params: '{}' }, { name: 'Tabs', params: insideTab('UserTab', 'User') }],
  [
    'somebody else',
    { screen: 'User', params: '{"username":"ada"}' },
    inSocialTab('Profile', { username: 'ada' }),
  ],
  [
    'a card that others talk about',
    { screen: 'Card', type: 'trade_match', params: '{"itemId":42}' },
    inSocialTab('Card', { itemId: '42' }),
  ],
  ['no card', { screen: 'Card', type: 'trade_match', params: '{"itemId":null}' }, undefined],
  ['trades', { screen: 'Trades' }, inSocialTab('Trades')],
  [
    'a list of one’s own',
    { screen: 'CollectionList', params: { listId: '1', userId: 'me' } },
    { name: 'CollectionList', params: { listId: '1', userId: 'me' } },
  ],
  ['the list of another', { screen: 'CollectionList', params: { listId: '1', userId: 'you' } }, undefined],
  ['a screen that nobody may be sent to', { screen: 'DeleteAccount' }, undefined],
  ['nothing', null, undefined],
])('%s', (_, data, destination) => {
  // `toEqual` treats an undefined property like a missing one, so `params: undefined` would also
  // match a target without `params`.
  expect(destinationOf(data, 'me')).toEqual(destination);
});
