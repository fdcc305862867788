/*
 * Checks that a place in a card list opens from route parameters, moves by steps, survives a
 * change of card and yields the right window of neighbours.
 */
import { expect, test } from 'vitest';
import { hasNext, hasPrevious, neighbourIds, openedWith, reopenedWith, stepped } from './place';

test.each([
  [{ itemId: 7, cardId: '8' }, '7'],
  [{ cardId: '8' }, '8'],
  // The first parameter counts, even if its value makes no sense.
  [{ itemId: '', cardId: '8' }, null],
  [{ cardId: '08' }, null],
  [{ cardId: '8/x' }, null],
  [undefined, null],
])('%j opens the card %j', (params, id) => expect(openedWith(params).id).toBe(id));

test('steps stay within the list, and go over what is no card', () => {
  const first = openedWith({ itemId: '5', ids: ['5', 'x', 7], index: 0 });
  expect([hasPrevious(first), hasNext(first)]).toEqual([false, true]);
  // `toBe` asks for the very same object: position -1 holds no id, so the step hands back the
  // place it was given.
  expect(stepped(first, -1, undefined)).toBe(first);

  // 'x' is no valid id, but the step still moves to position 1, so that a further one can reach 7.
  const second = stepped(first, 1, undefined);
  expect([second.id, hasPrevious(second), hasNext(second)]).toEqual([null, true, true]);
  const third = stepped(second, 1, undefined);
  expect([third.id, hasPrevious(third), hasNext(third)]).toEqual(['7', true, false]);

  const alone = openedWith({ itemId: '5', ids: ['5'], index: 0 });
  expect([hasPrevious(alone), hasNext(alone)]).toEqual([false, false]);
});

test('another card of the same list keeps its neighbours, any other loses them', () => {
  const place = openedWith({ itemId: '5', ids: [5, 6, 7], index: 0 });
  // Ids are compared as strings, so '7' finds the number 7 at position 2.
  expect(reopenedWith(place, { itemId: '7' })).toMatchObject({ id: '7', ids: [5, 6, 7], position: 2 });
  expect(reopenedWith(place, { itemId: '9' })).toEqual({ id: '9', position: 0 });
  expect(reopenedWith(place, { itemId: '9', ids: ['9', '8'] })).toMatchObject({
    ids: ['9', '8'],
    position: 0,
  });
});

test('three neighbours on each side are made ready', () => {
  const ids = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9];
  // The window starts at max(0, 1 - 3) = 0; a negative start would make `slice` count from the
  // end.
  expect(neighbourIds(ids, 1)).toEqual([0, 1, 2, 3, 4]);
  expect(neighbourIds(ids, 5)).toEqual([2, 3, 4, 5, 6, 7, 8]);
});
