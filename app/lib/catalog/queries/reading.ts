import type { Parameters } from '@platform/sqlite';
import { getReaderDb, isCatalogCorruption, recoverCorruptCatalog } from '../db';

export async function readAll<Row>(sql: string, parameters?: Parameters): Promise<Row[]> {
  const reader = await getReaderDb();
  try {
    return await reader.all<Row>(sql, parameters);
  } catch (error) {
    // Reads start a repair too: an update may never touch the damaged part, and screens would stay empty for good.
    if (isCatalogCorruption(error)) void recoverCorruptCatalog(error);
    throw error;
  }
}

/** The SQL expression behind each field of a row. */
export type Columns<Row> = { readonly [Field in keyof Row]: string };

/**
 * Thousands of rows, in no particular order. They leave the database as one text: handed over value by value, they take
 * several times as long.
 */
export async function readMany<Row extends object>(
  columns: Columns<Row>,
  from: string,
  parameters?: Parameters,
): Promise<Row[]> {
  const expressions = Object.values(columns).join(', ');
  const [found] = await readAll<{ rows: string }>(
    `SELECT json_group_array(json_array(${expressions})) AS rows ${from}`,
    parameters,
  );
  const fields = Object.keys(columns);
  return (JSON.parse(found!.rows) as unknown[][]).map((values) => {
    // A copy of an object with all the fields is filled several times as fast as an empty one.
    const row: Record<string, unknown> = { ...columns };
    for (let place = 0; place < fields.length; place++) row[fields[place]!] = values[place];
    return row as Row;
  });
}

/** The ids that a statement selects, as texts and in its order. They leave the database as one text as well. */
export async function readIds(sql: string, parameters?: Parameters): Promise<string[]> {
  const [found] = await readAll<{ ids: string | null }>(
    `SELECT group_concat(id) AS ids FROM (${sql})`,
    parameters,
  );
  return found?.ids?.split(',') ?? [];
}
