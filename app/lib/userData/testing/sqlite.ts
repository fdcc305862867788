/**
 * For tests, in the place of `@platform/sqlite`: a real database in memory that page and reader share, and nothing that
 * needs a browser.
 */
import type { Connection, ResidentDatabase, SetUp } from '@platform/sqlite';
import { vi } from 'vitest';

const actual = await vi.importActual<typeof import('@platform/sqlite')>('@platform/sqlite');

export const { openTemporary, SqliteError } = actual;

const database = await openTemporary();

export function openResident(_name: string, { setUp }: SetUp): ResidentDatabase {
  setUp(database);
  return database;
}

export const openDatabase = async (): Promise<Connection> => ({
  script: async (sql) => database.script(sql),
  run: async (sql, parameters) => database.run(sql, parameters),
  runMany: async (sql, rows) => rows.forEach((parameters) => database.run(sql, parameters)),
  first: async (sql, parameters) => database.first(sql, parameters),
  all: async (sql, parameters) => database.all(sql, parameters),
  transaction: () => Promise.reject(new Error('Nobody writes with the reader')),
  // A test that joins has attached its own catalogue.
  attach: async () => {},
  detach: async () => {},
  close: async () => {},
});
