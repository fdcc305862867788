/** Fields of records, declared once with their columns: whatever reads, writes or compares the records follows from it. */
import type { Value } from '@platform/sqlite';

type Columns = Readonly<Record<string, unknown>>;

/** One field of a record. The columns have the same names on the device and on the backend. */
export interface Detail<Content, Column extends string = string> {
  /** Name → definition in the tables of the device. */
  columns: Readonly<Record<Column, string>>;
  /**
   * Reads the field from a row of the device or the backend, which may send numbers as texts and values that the app
   * can't use.
   */
  read(row: Columns): Content;
  /** In the order of the columns. */
  values(content: Content): readonly Value[];
}

type Details = Readonly<Record<string, Detail<unknown>>>;

type Contents<All> = {
  [Field in keyof All]: All[Field] extends Detail<infer Content> ? Content : never;
};

type ColumnOf<Each> = Each extends Detail<unknown, infer Column> ? Column : never;

/** The record that the details make up. */
export type RecordOf<Described extends { read(row: object): unknown }> = ReturnType<Described['read']>;

type ColumnValue = string | number | null;

/** The details as a row holds them, on the device and on its way to or from the backend. */
export type ColumnsOf<Described extends { columns: readonly string[] }> = Record<
  Described['columns'][number],
  ColumnValue
>;

/** A field that is one column. */
export const column = <Content extends Value, Column extends string>(
  name: Column,
  definition: string,
  read: (value: unknown, row: Columns) => Content,
): Detail<Content, Column> => ({
  columns: { [name]: definition } as Record<Column, string>,
  read: (row) => read(row[name], row),
  values: (content) => [content],
});

export function declareDetails<All extends Details>(all: All) {
  type Content = Contents<All>;
  type Column = ColumnOf<All[keyof All]>;
  const details = Object.entries(all);
  const definitions = details.flatMap(([, { columns }]) => Object.entries(columns));

  const read = (row: Partial<Record<Column, unknown>>): Content => {
    const record: Record<string, unknown> = {};
    for (const [field, detail] of details) record[field] = detail.read(row as Columns);
    return record as Content;
  };
  const values = (record: Content): Value[] => {
    const found: Value[] = [];
    for (const [field, detail] of details) found.push(...detail.values(record[field]));
    return found;
  };
  function toColumns(record: Content): Record<Column, ColumnValue>;
  function toColumns(record: Partial<Content>): Partial<Record<Column, ColumnValue>>;
  function toColumns(record: Partial<Content>) {
    const given = details.filter(([field]) => record[field] !== undefined);
    return Object.fromEntries(
      given.flatMap(([field, { columns, values }]) => {
        const found = values(record[field]);
        return Object.keys(columns).map((name, place) => [name, found[place]]);
      }),
    );
  }
  return {
    fields: Object.keys(all) as (keyof All & string)[],
    columns: definitions.map(([name]) => name) as Column[],
    /** The SQL definitions of the columns, for creating a table. */
    definitions: definitions.map(([name, definition]) => `${name} ${definition}`).join(',\n  '),
    read,
    /** In the order of the columns. */
    values,
    /** Only these fields of a record. */
    pick: (record: Content): Content =>
      Object.fromEntries(details.map(([field]) => [field, record[field]])) as Content,
    /** By column, without the details that are undefined. */
    toColumns,
    same(a: Content, b: Content): boolean {
      const others = values(b);
      return values(a).every((value, place) => value === others[place]);
    },
  };
}
