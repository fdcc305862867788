/*
 * Checks that lists come out in parts of at most two rows and that text which is no JSON throws.
 */
import { expect, test } from 'vitest';
import { readLists } from './readLists';

function read(text: string) {
  const reader = readLists(text, 2);
  const parts: unknown[] = [];
  // Steps by hand because `for...of` would drop the value that the generator returns.
  for (;;) {
    const { done, value } = reader.next();
    if (done) return { parts, rest: value };
    parts.push(value);
  }
}

test('cuts long lists between their rows, whatever the rows hold', () => {
  const rows = [{ a: '],"\\{' }, { b: [1, [2]], c: { d: ',' } }, 'x,y', null, 5];
  const document = { id: 3, meta: { list: [1, 2, 3], e: 1 }, rows, none: [], last: '[' };
  for (const text of [JSON.stringify(document), JSON.stringify(document, null, 2)])
    expect(read(text)).toEqual({
      parts: [
        { name: 'rows', rows: rows.slice(0, 2) },
        { name: 'rows', rows: rows.slice(2, 4) },
        { name: 'rows', rows: rows.slice(4) },
        { name: 'none', rows: [] },
      ],
      rest: { ...document, rows: [], none: [] },
    });
});

// The last text fails only at the very end, after the part with its one row was handed out.
test.each(['', '<html>', '{"rows":[1,2,3', '{"rows":[1,,2]}', '{"rows":[1]} {'])('refuses %j', (text) => {
  expect(() => read(text)).toThrow(SyntaxError);
});
