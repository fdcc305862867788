// Starts one PostgreSQL server for all backend tests that run on PostgreSQL.
import { Client } from 'pg';
import type { TestProject } from 'vitest/node';
import { findPostgres, startPostgres } from '../../scripts/postgres.mjs';
import { openDatabase } from './database.ts';

declare module 'vitest' {
  interface ProvidedContext {
    /** The server's address. Tests copy its database "varnelle", which has all migrations. */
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
