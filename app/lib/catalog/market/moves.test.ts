/*
 * Runs the conditions from moveTypeSql as real SQL over rows of known changes, and checks how
 * names of bands become bounds.
 */
import { openTemporary } from '@platform/sqlite';
import { expect, test } from 'vitest';
import { bandBounds, moveTypeSql } from './moves';

test('the database tells sudden from sustained moves, up and down', async () => {
  const database = await openTemporary();
  database.script(`
    CREATE TABLE moves (name, c7, c30, c3m);
    INSERT INTO moves VALUES ('jump', 20, NULL, 5), ('nearly a jump', 20, NULL, 7), ('climb', 3, 2, 1.5),
      ('jump in a climb', 30, 25, 4), ('fall', -3, -2, -1.5), ('crash', -20, 4, 30), ('unknown', 30, 30, NULL);`);
  const found = (...move: ['gainers' | 'losers', 'sudden' | 'sustained']) =>
    database
      .all(`SELECT name FROM moves WHERE (${moveTypeSql(...move, { c7: 'c7', c30: 'c30', c3m: 'c3m' })})`)
      .map(({ name }) => name);
  // A week of 20 exceeds three times 5 but not three times 7, so "nearly a jump" stays out. The
  // missing c30 doesn't matter here.
  expect(found('gainers', 'sudden')).toEqual(['jump', 'jump in a climb']);
  expect(found('gainers', 'sustained')).toEqual(['climb']);
  expect(found('losers', 'sudden')).toEqual(['crash']);
  expect(found('losers', 'sustained')).toEqual(['fall']);
});

test('bands without bounds leave prices alone', () => {
  // Every object inherits "constructor", so it gives null only because bandBounds asks for own
  // keys.
  expect(['50to250', 'over250', 'any', 'constructor'].map(bandBounds)).toEqual([
    { min: 50, max: 250 },
    { min: 250, max: null },
    null,
    null,
  ]);
});
