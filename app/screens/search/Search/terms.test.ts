/*
 * Checks the search screen's three pure decisions with tables of inputs and expected answers, so
 * no component has to be rendered.
 */
import { expect, test } from 'vitest';
import { filterHistory, panelMaxHeight, searchView } from './terms';

test.each([
  ['', ['Pikachu', 'pika', 'Mew']],
  ['PIKA ', ['Pikachu']],
  ['mewtwo', []],
])('%j offers %j', (query, offered) =>
  expect(filterHistory(['Pikachu', 'pika', 'Mew'], query)).toEqual(offered),
);

// With 8 kept free below, the first row has 392 left and is capped at 226, the second has 42 and
// is raised to 64, and the third has 200, which lies between the two limits.
test.each([
  [800, 300, 100, 226],
  [500, 300, 150, 64],
  [640, 300, 132, 200],
])('in a window of %i under a keyboard of %i from %i on, the panel gets %i', (...room) => {
  const [windowHeight, keyboardHeight, top, height] = room;
  expect(panelMaxHeight({ windowHeight, keyboardHeight, top })).toBe(height);
});

test.each([
  ['', 'pika', 3, true, 'browse'],
  ['pika', '', 0, false, 'downloading'],
  ['pika', '', 0, true, 'browse'],
  ['pikax', 'pika', 3, true, 'results'],
  ['pikac', 'pikax', 0, true, 'noResults'],
] as const)('%j after %j with %i found, installed: %j, shows %s', (...state) => {
  const [query, committedQuery, found, isReady, view] = state;
  expect(searchView(query, committedQuery, found, isReady)).toBe(view);
});
