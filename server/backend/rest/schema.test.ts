/*
 * Turns what readSchema finds in a test database into the source of a TypeScript interface and
 * compares it with the app's own copy. A migration that changes a table or procedure therefore
 * fails this test until the copy is renewed. The helpers turn columns and arguments into text, and
 * the test puts their lines together and formats them.
 */
import { format, resolveConfig } from 'prettier';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';
import { openTestDatabase } from '../testing.ts';
import { readSchema, requiredArguments, type Procedure, type Table } from './schema.ts';

/**
 * Also part of the written file, so a change here makes that file differ too.
 */
const RENEW = 'npx vitest run server/backend/rest/schema.test.ts --project units -u';

const FILE = fileURLToPath(new URL('../../../app/lib/supabase/database.ts', import.meta.url));

/** The types of arguments as the app gives them, by how Postgres names them. JSON may be anything. */
const TYPES: Readonly<Record<string, string>> = {
  bigint: 'number',
  boolean: 'boolean',
  integer: 'number',
  json: 'unknown',
  jsonb: 'unknown',
  numeric: 'number',
  text: 'string',
  'timestamp with time zone': 'string',
  uuid: 'string',
};

/**
 * Goes through arrays from the outside in: "bigint[]" becomes "readonly number[]". An unknown type
 * throws, so that nobody gets a wrong type unnoticed.
 */
function typeOf(type: string): string {
  if (type.endsWith('[]')) return `readonly ${typeOf(type.slice(0, -2))}[]`;
  const known = TYPES[type];
  if (known) return known;
  throw new Error(`Say in TYPES what the app gives for an argument of the type "${type}".`);
}

const columnsOf = ({ columns }: Table) => [...columns.keys()].map((name) => `'${name}'`).join(' | ');

/**
 * Arguments with a default get a question mark. Without any arguments the type allows no keys,
 * which {} wouldn't ensure.
 */
function argumentsOf(procedure: Procedure): string {
  const required = requiredArguments(procedure);
  const taken = [...procedure.takes].map(
    ([name, type]) => `${name}${required.includes(name) ? '' : '?'}: ${typeOf(type)}`,
  );
  return taken.length > 0 ? `{ ${taken.join('; ')} }` : 'Record<never, never>';
}

/** One line a name, in an order that doesn't depend on the database. Procedures that share a name share the line. */
function members<Each extends { name: string }>(all: readonly Each[], typeOf: (each: Each) => string) {
  // A Set, since procedures may share a name; their types are then joined with "|".
  const names = [...new Set(all.map(({ name }) => name))].sort();
  return names.map(
    (name) =>
      `${name}: ${all
        .filter((each) => each.name === name)
        .map(typeOf)
        .sort()
        .join(' | ')};`,
  );
}

test('the app knows the tables and procedures of the backend as they are', async () => {
  const { database } = await openTestDatabase();
  const { tables, procedures } = await readSchema(database);
  await database.close();
  const text = `
    /**
     * The tables and procedures of the backend, as its migrations leave them. A test of the backend writes this file:
     *
     *     ${RENEW}
     */
    export interface Database {
      /** The names of each table's columns. */
      tables: { ${members(tables, columnsOf).join('\n')} };
      /** What each procedure takes. */
      procedures: { ${members(procedures, argumentsOf).join('\n')} };
    }`;
  // Formats with the settings for the target file, so that formatting the app doesn't make it
  // differ.
  const formatted = await format(text, { ...(await resolveConfig(FILE)), filepath: FILE });
  await expect(
    formatted,
    `The migrations have changed tables or procedures. Renew what the app knows of them, and commit it with them: ${RENEW}`,
  ).toMatchFileSnapshot(FILE);
});
