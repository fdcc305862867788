// Builds the SQL for reads and writes of tables, which Postgres runs with the caller's rights.
import { columnOf, conditionOf } from './filters.ts';
import { Refusal } from './refusal.ts';
import type { Columns, Table } from './schema.ts';
import { Parameters, quote } from './statement.ts';

/**
 * Placeholders such as $2 in the text count into `parameters.values` from one, so no value may be
 * moved or dropped once the text is built.
 */
export interface Statement {
  text: string;
  parameters: Parameters;
}

/** The most rows that a read returns. Clients fetch more of them page by page. */
const MOST_READ = 1000;

/**
 * Any other name in a query is taken for a column to filter by, so a new option has to be added
 * here as well.
 */
const RESERVED = new Set(['select', 'order', 'limit', 'offset', 'columns', 'on_conflict']);

/** Reads from a table or from a procedure's result. */
export function read(
  source: string,
  columns: Columns,
  query: URLSearchParams,
  parameters: Parameters,
): Statement {
  // The parameters come from the caller, since `source` may hold placeholders of its own; the
  // conditions go on counting after them.
  const parts = [`select ${selection(query, columns)} from ${source}${where(query, columns, parameters)}`];
  const order = query.get('order');
  if (order) parts.push(`order by ${order.split(',').map((term) => orderTerm(term, columns))}`);
  // A limit of 20 stays 20, while 5000 or none at all gives 1000. A limit of 0 is kept, as `??`
  // replaces only a missing one.
  parts.push(`limit ${Math.min(wholeNumber(query, 'limit') ?? MOST_READ, MOST_READ)}`);
  parts.push(`offset ${wholeNumber(query, 'offset') ?? 0}`);
  return { text: parts.join(' '), parameters };
}

/** Counts the rows that match, up to `most` if it is given. */
export function count({ name, columns }: Table, query: URLSearchParams, most?: number): Statement {
  const parameters = new Parameters();
  const rows = `select from public.${quote(name)}${where(query, columns, parameters)}`;
  // The limit belongs inside, where it ends the search early: with `most` at 100, 5000 matches
  // give a total of 100. Outside, it would only limit the single row with the total.
  const some = most === undefined ? rows : `${rows} limit ${most}`;
  return { text: `select count(*) as total from (${some}) as found`, parameters };
}

/** Inserts rows. With a resolution, rows that exist already are updated ("merge") or left alone ("ignore"). */
export function insert(
  table: Table,
  query: URLSearchParams,
  rows: unknown,
  resolution: 'merge' | 'ignore' | undefined,
): Statement {
  const parameters = new Parameters();
  // The columns are those of all rows together: [{a: 1}, {b: 2}] writes a and b in both, with null
  // where a row lacks one.
  const names = writtenColumns(table, Array.isArray(rows) ? rows : [rows]);
  const list = names.map(quote).join(', ');
  const target = `public.${quote(table.name)}`;
  const parts = [
    `insert into ${target} ${list && `(${list})`} select ${list}`,
    `from json_populate_recordset(null::${target}, ${parameters.add(JSON.stringify([rows].flat()))}::json)`,
  ];
  if (resolution) {
    const conflict = query.get('on_conflict')?.split(',') ?? table.key;
    // `excluded` is the row that could not be inserted. Columns that the body doesn't name keep
    // their values.
    const changes = names.map((name) => `${quote(name)} = excluded.${quote(name)}`);
    parts.push(
      `on conflict (${conflict.map((name) => columnOf(name.trim(), table.columns))})`,
      resolution === 'merge' ? `do update set ${changes}` : 'do nothing',
    );
  }
  return { text: parts.join(' '), parameters };
}

export function update(table: Table, query: URLSearchParams, change: unknown): Statement {
  const parameters = new Parameters();
  const target = `public.${quote(table.name)}`;
  const names = writtenColumns(table, [change]);
  const values = `json_populate_record(null::${target}, ${parameters.add(JSON.stringify(change))}::json)`;
  const conditions = where(query, table.columns, parameters);
  // Options such as `select` are no conditions, so a query with nothing else would change every
  // row.
  if (!conditions) throw new Refusal(400, '21000', 'UPDATE requires a WHERE clause');
  // Every column reads from the same placeholder, so the JSON is passed just once.
  const changes = names.map((name) => `${quote(name)} = (select ${quote(name)} from ${values})`);
  return { text: `update ${target} set ${changes}${conditions}`, parameters };
}

/** The columns that the request selects, each once; all of them by default. */
export function selection(query: URLSearchParams, columns: Columns): string {
  const names = (query.get('select') ?? '*')
    .split(',')
    .map((name) => (name === '*' ? name : columnOf(name.replace(/^"(.*)"$/, '$1'), columns)));
  return names.includes('*') ? '*' : [...new Set(names)].join(', ');
}

function writtenColumns(table: Table, rows: unknown[]): string[] {
  // An array is an object to `typeof`, too. Since an update wraps its body in a list, a list sent
  // to it is refused here.
  const isRecord = (row: unknown): row is object =>
    typeof row === 'object' && row !== null && !Array.isArray(row);
  if (!rows.every(isRecord))
    throw new Refusal(400, 'PGRST102', 'The body must be an object or a list of objects');
  const names = [...new Set(rows.flatMap((row) => Object.keys(row)))];
  const unknown = names.find((name) => !table.columns.has(name));
  if (unknown === undefined) return names;
  throw new Refusal(
    400,
    'PGRST204',
    `Could not find the '${unknown}' column of '${table.name}' in the schema cache`,
  );
}

function where(query: URLSearchParams, columns: Columns, parameters: Parameters): string {
  // A name that occurs twice gives two conditions, and both must hold.
  const conditions = [...query]
    .filter(([name]) => !RESERVED.has(name))
    .map(([name, value]) => conditionOf(name, value, columns, parameters));
  return conditions.length ? ` where ${conditions.join(' and ')}` : '';
}

function orderTerm(term: string, columns: Columns): string {
  // The column matches lazily, or it would swallow the endings: `name.desc.nullslast` gives name,
  // desc and last.
  const parts = /^(.+?)(?:\.(asc|desc))?(?:\.nulls(first|last))?$/.exec(term);
  if (!parts) throw new Refusal(400, 'PGRST100', `"failed to parse order (${term})"`);
  const [, column, direction = 'asc', nulls] = parts;
  return `${columnOf(column!, columns)} ${direction}${nulls ? ` nulls ${nulls}` : ''}`;
}

function wholeNumber(query: URLSearchParams, name: string): number | undefined {
  const text = query.get(name);
  if (text === null) return undefined;
  // Numbers of up to 15 digits are exact and print without an exponent, so they can go into the
  // SQL as they are. Signs, fractions and an empty text are refused.
  if (/^\d{1,15}$/.test(text)) return Number(text);
  throw new Refusal(400, 'PGRST100', `"failed to parse ${name} (${text})"`);
}
