/** The two tables that the app reads over REST, with only the columns and filters that it uses. */
import { cardById } from './cards/catalogue.ts';
import type { Moment } from './moments.ts';
import { exchangeRate, RATES } from './rates.ts';

type Row = Record<string, string | number | null>;

/**
 * Each function makes all rows that could matter, and `readTable` then filters them. `item_maps`
 * needs its id beforehand, so it reads `item_id` from the query itself.
 */
const TABLES: Record<string, (query: URLSearchParams, now: Moment) => Row[]> = {
  exchange_rates: (_, now) => exchangeRates(now),
  item_maps: (query) => productsOf(Number(query.get('item_id')?.replace(/^eq\./, ''))),
};

export function readTable(name: string, query: URLSearchParams, now: Moment): Response {
  // A plain look-up would also find inherited members such as `constructor`.
  const table = Object.hasOwn(TABLES, name) ? TABLES[name]! : undefined;
  if (!table) {
    const message = `Could not find the table 'public.${name}' in the schema cache`;
    return Response.json({ code: 'PGRST205', details: null, hint: null, message }, { status: 404 });
  }
  let rows = table(query, now);
  // Every parameter except `select` is a filter on the column of that name, and a row must pass
  // all of them.
  for (const [column, condition] of query) {
    if (column === 'select') continue;
    const wanted = /^eq\.(.*)$/.exec(condition)?.[1];
    if (wanted === undefined && condition !== 'not.is.null') {
      const message = `"failed to parse filter (${condition})"`;
      return Response.json({ code: 'PGRST100', details: null, hint: null, message }, { status: 400 });
    }
    // Values are compared as text, so `eq.12` matches the number 12.
    rows = rows.filter((row) =>
      wanted === undefined ? row[column] != null : String(row[column]) === wanted,
    );
  }
  // Asking for a column that a row lacks gives null; without `select`, rows are returned whole.
  const columns = query.get('select')?.split(',');
  return Response.json(
    columns
      ? rows.map((row) => Object.fromEntries(columns.map((column) => [column, row[column] ?? null])))
      : rows,
  );
}

const exchangeRates = (now: Moment): Row[] =>
  Object.keys(RATES).map((currency) => ({ currency, rate_from_usd: exchangeRate(currency, now) }));

/** Printings that shops sell apart from the card's plain ones, under product numbers of their own. */
const APART = ['pb', 'mb', 'fb', 'lb', 'db', 'qb', 'es', 'tr', 'sta', 'pcs', 'stp'];

/**
 * Card 500 keeps 500 for a plain printing, while `mb`, at position 1 of `APART`, gets 500 * 100 +
 * 1 = 50001. A missing or malformed id arrives as NaN and gives no rows.
 */
function productsOf(id: number): Row[] {
  const card = Number.isSafeInteger(id) ? cardById(id) : undefined;
  if (!card || card.set.category === 1001) return [];
  return card.printings.map((code) => ({
    item_id: id,
    source: 'tcgp',
    source_item_id: APART.includes(code) ? id * 100 + APART.indexOf(code) : id,
    variant_id: code,
  }));
}
