const QUOTE = '"'.charCodeAt(0);
const BACKSLASH = '\\'.charCodeAt(0);
const COMMA = ','.charCodeAt(0);
const OPENING = ['[', '{'].map((bracket) => bracket.charCodeAt(0));
const CLOSING = [']', '}'].map((bracket) => bracket.charCodeAt(0));

interface ListPart {
  /** Under which name the document has the list. */
  name: string;
  rows: unknown[];
}

/**
 * Reads a JSON document with long lists in it some rows at a time, since reading it at one go would hold up the screen.
 * At the end it returns the document with these lists empty. Fails like `JSON.parse` when the text is none.
 */
export function* readLists(text: string, rowsAtOnce: number): Generator<ListPart, unknown> {
  /** The document without its lists. */
  let rest = '';
  let restFrom = 0;
  let depth = 0;
  let list: { name: string; from: number; rows: number } | undefined;
  let quoted = false;
  const part = ({ name, from }: NonNullable<typeof list>, to: number): ListPart => ({
    name,
    rows: JSON.parse(`[${text.slice(from, to)}]`),
  });

  for (let at = 0; at < text.length; at++) {
    const sign = text.charCodeAt(at);
    if (sign === QUOTE) quoted = !quoted;
    else if (quoted) at += Number(sign === BACKSLASH);
    else if (OPENING.includes(sign)) {
      if (++depth !== 2 || text[at] !== '[') continue;
      rest += text.slice(restFrom, at + 1);
      const [, name = ''] = /"(\w+)"\s*:\s*\[$/.exec(rest.slice(-100)) ?? [];
      list = { name, from: at + 1, rows: 1 };
    } else if (CLOSING.includes(sign)) {
      if (--depth !== 1 || !list) continue;
      yield part(list, at);
      list = undefined;
      restFrom = at;
    } else if (sign === COMMA && depth === 2 && list && list.rows++ === rowsAtOnce) {
      yield part(list, at);
      list = { ...list, from: at + 1, rows: 1 };
    }
  }
  return JSON.parse(rest + text.slice(restFrom));
}
