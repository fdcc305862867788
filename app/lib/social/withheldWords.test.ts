/*
 * Records the words of hidden lists and compares them with later maps of names and descriptions to
 * see which lists stay hidden. List 8 has no entry in the map.
 */
import { expect, test } from 'vitest';
import { stillHidden, withheldWords } from './withheldWords';

const lists = (name: string, description = '') => new Map([['7', { name, description }]]);
const withheld = withheldWords(
  [
    { id: 7, textHidden: true },
    { id: 8, textHidden: true },
  ],
  lists('Rude', 'words'),
);

// A change to either the name or the description is enough to show the list again, except for
// 'Untitled list' with an empty description.
test.each([
  ['as it was reported', lists('Rude', 'words'), true],
  ['cleared by a moderator', lists('Untitled list'), true],
  ['renamed', lists('Kind', 'words'), false],
  ['described anew', lists('Rude'), false],
  ['deleted', new Map(), false],
])('a list %s', (_, now, isHidden) => {
  expect([...stillHidden(withheld, now)]).toEqual(isHidden ? ['7'] : []);
});

test('a list that nobody has objected to', () => {
  expect(withheldWords([{ id: 7, textHidden: false }], lists('Kind')).size).toBe(0);
});
