import type { Parameters } from '@platform/sqlite';
import { getReaderDb } from '../db';

export async function readAll<Row>(sql: string, parameters?: Parameters): Promise<Row[]> {
  return (await getReaderDb()).all<Row>(sql, parameters);
}

/**
 * The ids that a statement selects, as texts and in its order. They leave the database as one text, since thousands of
 * rows take longer to hand over than to find.
 */
export async function readIds(sql: string, parameters?: Parameters): Promise<string[]> {
  const reader = await getReaderDb();
  const found = await reader.first<{ ids: string | null }>(
    `SELECT group_concat(id) AS ids FROM (${sql})`,
    parameters,
  );
  return found?.ids?.split(',') ?? [];
}
