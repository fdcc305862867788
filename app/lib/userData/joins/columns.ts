import type { Connection, Parameters, Value } from '@platform/sqlite';

/** The SQL expression of each field of a row. */
export type Columns<Row> = Readonly<Record<keyof Row & string, string>>;

export const selectList = <Row>(columns: Columns<Row>): string =>
  Object.entries<string>(columns)
    .map(([name, sql]) => `${sql} AS ${name}`)
    .join(', ');

type ReadMany<Row> = (reader: Connection, from: string, parameters?: Parameters) => Promise<Row[]>;

/**
 * Reads any number of such rows, in no certain order. They travel as one text, since the copies of a large collection
 * take five times as long one by one; and a row looks its fields up in the list that it came as, since making an object
 * of each would hold up the page for longer than all the rest.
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

  return async (reader, from, parameters) => {
    const answer = await reader.first<{ rows: string }>(
      `SELECT json_group_array(json_array(${names.join()})) AS rows FROM (SELECT ${selectList(columns)} ${from})`,
      parameters,
    );
    const rows = JSON.parse(answer!.rows) as Value[][];
    return rows.map((values) => new ListedRow(values) as Row);
  };
}
