/*
 * Checks on a temporary database that values survive binding and reading, and that kept statements
 * survive schema changes and eviction.
 */
import { expect, test } from 'vitest';
import { openTemporary } from './index';

test('gives back every kind of value as it was written', async () => {
  const database = await openTemporary();
  // The third text has more bytes than letters, so its first encoding falls short and is repeated
  // with triple the room.
  const texts = ['', 'Card', 'Card ‘漢字’ 🎴', 'a long note '.repeat(20)];
  // 2 ** 40 doesn't fit the 32-bit binding; 2n ** 62n exceeds the safe integers, so it must return
  // as a bigint.
  const values = [null, 0, -7, -1.5, 2 ** 40, 2n ** 62n, ...texts, new Uint8Array([0, 255])];
  database.script('CREATE TABLE things (value)');
  for (const value of values) database.run('INSERT INTO things VALUES (?)', [value]);
  expect(database.all('SELECT value FROM things').map(({ value }) => value)).toEqual(values);
});

test('goes on with what it has prepared when the schema changes or the questions are many', async () => {
  const database = await openTemporary();
  database.script("CREATE TABLE cards (id); INSERT INTO cards VALUES ('a')");
  const all = () => database.all('SELECT * FROM cards');
  expect(all()).toEqual([{ id: 'a' }]);
  database.script('ALTER TABLE cards ADD COLUMN price DEFAULT 3');
  // The same SQL finds the kept statement, whose column names must be read again.
  expect(all()).toEqual([{ id: 'a', price: 3 }]);
  // 300 different texts exceed the 100 statements kept, so the query on cards is finalized and
  // later prepared anew.
  for (let number = 0; number < 300; number++)
    expect(database.first(`SELECT ${number} AS number`)).toEqual({ number });
  expect(all()).toEqual([{ id: 'a', price: 3 }]);
});
