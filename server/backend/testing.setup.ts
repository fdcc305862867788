// Starts one PostgreSQL server for all backend tests that run on PostgreSQL. The backend works there as a user who may do
// what hosts allow: make roles, and all within a database of its own.
import { Client } from 'pg';
import type { TestProject } from 'vitest/node';
import { findPostgres, startPostgres } from '../../scripts/postgres.mjs';
import { openDatabase } from './database.ts';

declare module 'vitest' {
  interface ProvidedContext {
    /**
     * The server's address for its superuser. Tests copy its database "varnelle", which has all migrations and belongs to
     * the user "keeper".
     */
    postgres?: string;
  }
}

export default async function setup(project: TestProject) {
  const { url, stop } = await startPostgres(findPostgres()!);
  const client = new Client(url);
  await client.connect();
  await client.query('create role keeper login createrole');
  await client.query('create database varnelle owner keeper');
  await client.end();
  const ofKeeper = String(Object.assign(new URL('/varnelle', url), { username: 'keeper' }));
  await (await openDatabase({ folder: '', url: ofKeeper }, () => {})).close();
  project.provide('postgres', url);
  return stop;
}
