/** Builds the one SQL statement that answers a search. */
import type { CategoryId } from '../regions';
import type { Value } from '@platform/sqlite';
import { matchSetIds, type SearchSet } from './sets';
import { numberVariants, tokenizeQuery, type SearchToken } from './tokens';

/** What a search is limited to. An empty value limits nothing. */
export interface SearchFilters {
  categoryId: CategoryId;
  productType?: number;
  artist?: string;
  rarity?: string;
  sealedType?: string;
  types?: readonly string[];
  subtypes?: readonly string[];
  dexIdsAny?: readonly string[];
}

interface SearchOptions {
  /** Only these ids, as a JSON list. */
  idsJson?: string;
  limit?: number;
}

interface Statement {
  sql: string;
  params: Value[];
}

/** A part of the statement with the parameters that it holds, in their order. */
type Piece = Statement;

const piece = (sql: string, ...params: Value[]): Piece => ({ sql, params });

const joined = (pieces: readonly Piece[], by: string): Piece => ({
  sql: pieces.map(({ sql }) => sql).join(by),
  params: pieces.flatMap(({ params }) => params),
});

/**
 * Selects the ids of the items that match every word, the best first; null when there is nothing to look for. Given the
 * category's sets, a word may also name an item's set, as long as not all of them do only that.
 */
export function buildSearchSql(
  query: string,
  filters: SearchFilters,
  sets?: readonly SearchSet[],
  { idsJson, limit }: SearchOptions = {},
): Statement | null {
  const words = readWords(tokenizeQuery(query), sets);
  const limits = limitsOf(filters);
  if (!words.tokens && !limits.length) return null;

  const { conditions, inSets, names } = words;
  const where = [piece('i.category_id = ? AND i.active = 1', filters.categoryId), ...conditions, ...limits];
  if (names.length) where.push(piece('items_fts MATCH ?', names.map(prefix).join(' AND ')));
  if (idsJson !== undefined) where.push(piece(`i.id IN ${LISTED}`, idsJson));

  const order = [piece('i.name COLLATE NOCASE, i.number COLLATE NOCASE, i.id')];
  if (names.length) order.unshift(piece('items_fts.rank'));
  if (inSets.length) order.unshift(within('iif(', joined(inSets, ' AND '), ', 0, 1)'));

  // Without CROSS, SQLite may go through all items and ask the index about each.
  const from = names.length ? 'items_fts CROSS JOIN items i ON i.id = items_fts.rowid' : 'items i';
  return joined(
    [
      piece(`SELECT i.id FROM ${from} WHERE`),
      joined(where, ' AND '),
      piece('ORDER BY'),
      joined(order, ', '),
      ...(limit === undefined ? [] : [piece('LIMIT ?', limit)]),
    ],
    ' ',
  );
}

const LISTED = '(SELECT value FROM json_each(?))';

const within = (start: string, { sql, params }: Piece, end: string): Piece => ({
  sql: start + sql + end,
  params,
});
const anyOf = (pieces: readonly Piece[]) => within('(', joined(pieces, ' OR '), ')');

interface Words {
  tokens: number;
  conditions: Piece[];
  /** For each word that names a set, the condition that the item's own name or number has the word. */
  inSets: Piece[];
  /** Plain words, which are looked up together: only so does the index tell which items match best. */
  names: string[];
}

function readWords(tokens: readonly SearchToken[], sets: readonly SearchSet[] | undefined): Words {
  const words: Words = { tokens: tokens.length, conditions: [], inSets: [], names: [] };
  for (const token of tokens) {
    const setIds = sets && tokens.length > 1 ? matchSetIds(token, sets) : [];
    if (setIds.length) {
      const own = conditionOf(token);
      words.inSets.push(own);
      words.conditions.push(anyOf([own, piece(`i.set_id IN ${LISTED}`, JSON.stringify(setIds))]));
    } else if (token.kind === 'name' && !token.cjk) words.names.push(token.text);
    else words.conditions.push(conditionOf(token));
  }
  // Otherwise "base set" would find every card of that set.
  if (tokens.length && words.inSets.length === tokens.length) words.conditions.push(anyOf(words.inSets));
  return words;
}

/** The condition that an item's own name or number has the word. */
function conditionOf(token: SearchToken): Piece {
  if (token.kind === 'digits')
    return piece(
      `(i.number GLOB '[0-9]*' AND CAST(i.number AS INTEGER) = ? OR ${IN_NAMES})`,
      token.value,
      prefix(String(token.value)),
    );
  if (token.kind === 'number')
    return piece(
      `(${token.text.includes('/') ? 'lower(i.number)' : NUMBER_IN_SET} IN ${LISTED} OR ${IN_NAMES})`,
      JSON.stringify(numberVariants(token.text)),
      prefix(token.text),
    );
  if (!token.cjk) return piece(IN_NAMES, prefix(token.text));
  const anywhere = `%${token.text.replace(/[\\%_]/g, '\\$&')}%`;
  return piece(String.raw`(i.name LIKE ? ESCAPE '\' OR i.name_local LIKE ? ESCAPE '\')`, anywhere, anywhere);
}

const IN_NAMES = 'i.id IN (SELECT rowid FROM items_fts WHERE items_fts MATCH ?)';

/** The part of a card's number before the slash. */
const NUMBER_IN_SET = "lower(substr(i.number, 1, instr(i.number || '/', '/') - 1))";

/** The full-text query for any word that begins with the text. */
const prefix = (text: string) => `"${text.replaceAll('"', '""')}"*`;

const equal = (column: string, value: Value | undefined) => (value ? [piece(`${column} = ?`, value)] : []);

const holding = (column: string, values: readonly string[] | undefined) =>
  values?.length
    ? [
        piece(
          `EXISTS (SELECT 1 FROM json_each(iif(json_valid(${column}), ${column}, '[]'))
            WHERE CAST(value AS TEXT) IN ${LISTED})`,
          JSON.stringify(values),
        ),
      ]
    : [];

const limitsOf = (filters: SearchFilters): Piece[] => [
  ...equal('i.product_type', filters.productType),
  ...equal('i.artist', filters.artist),
  ...equal('i.rarity', filters.rarity),
  ...equal('i.product_type = 2 AND i.supertype', filters.sealedType),
  ...holding('i.types', filters.types),
  ...holding('i.subtypes', filters.subtypes),
  ...holding('i.dex_number', filters.dexIdsAny),
];
