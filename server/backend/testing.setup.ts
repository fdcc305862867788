// For the tests of the backend on a PostgreSQL server: one for all of them.
import { Client } from 'pg';
import type { TestProject } from 'vitest/node';
import { findPostgres, startPostgres } from '../../scripts/postgres.mjs';
import { openDatabase } from './database.ts';

declare module 'vitest' {
  interface ProvidedContext {
    /** The address of the server. Its database "varnelle" has every migration, and is there to be copied. */
    postgres?: string;
  }
}

export default async function setup(project: TestProject) {
  const { url, stop } = await startPostgres(findPostgres()!);
  const client = new Client(url);
  await client.connect();
  await client.query('create database varnelle');
  await client.end();
  await (await openDatabase({ folder: '', url: String(new URL('/varnelle', url)) }, () => {})).close();
  project.provide('postgres', url);
  return stop;
}
