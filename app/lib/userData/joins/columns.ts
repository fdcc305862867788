import type { Connection, Parameters, Value } from '@platform/sqlite';
import { inSteps } from '@app/utils/inSteps';

/** The SQL expression of each field of a row. */
export type Columns<Row> = Readonly<Record<keyof Row & string, string>>;

export const selectList = <Row>(columns: Columns<Row>): string =>
  Object.entries<string>(columns)
    .map(([name, sql]) => `${sql} AS ${name}`)
    .join(', ');

type ReadMany<Row> = (reader: Connection, from: string, parameters?: Parameters) => AsyncGenerator<Row[]>;

/** Bytes in a part of an answer, so that reading it takes some milliseconds. */
const PART = 100_000;
const LINE_BREAK = 10;

/**
 * Reads any number of such rows, in the order that `from` ends with, and hands them over part by part, so that neither
 * reading them nor what is done with them holds the page up. They travel as one text, since the copies of a large
 * collection take five times as long one by one, and that as bytes, which reach the page without being copied. A row
 * looks its fields up in the list that it came as, since making an object of each would take longer than all the rest.
 */
export function manyRows<Row>(columns: Columns<Row>): ReadMany<Row> {
  const names = Object.keys(columns);
  class ListedRow {
    constructor(readonly values: readonly Value[]) {}
  }
  names.forEach((name, place) =>
    Object.defineProperty(ListedRow.prototype, name, {
      get(this: ListedRow) {
        return this.values[place];
      },
    }),
  );

  return async function* (reader, from, parameters) {
    const answer = await reader.first<{ rows: Uint8Array | null }>(
      `SELECT CAST(group_concat(json_array(${names.join()}), char(10)) AS BLOB) AS rows
       FROM (SELECT ${selectList(columns)} ${from})`,
      parameters,
    );
    for await (const step of inSteps(partsOf(answer!.rows ?? new Uint8Array())))
      for (const lines of step) {
        const rows = JSON.parse(`[${lines.replaceAll('\n', ',')}]`) as Value[][];
        yield rows.map((values) => new ListedRow(values) as Row);
      }
  };
}

/** Cuts between lines; JSON never has a line break within a row. */
function* partsOf(text: Uint8Array): Generator<string> {
  const decoder = new TextDecoder();
  for (let from = 0; from < text.length;) {
    const found = text.indexOf(LINE_BREAK, from + PART);
    const end = found < 0 ? text.length : found;
    yield decoder.decode(text.subarray(from, end));
    from = end + 1;
  }
}
