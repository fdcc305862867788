import { Client } from 'pg';
import { expect, inject, test } from 'vitest';
import { CannotStart } from '../../settings.js';
import { OutOfReach } from '../outOfReach.ts';
import { openTestDatabase } from '../testing.ts';
import { openPostgres } from './postgres.ts';

const server = inject('postgres')!;
const elsewhere = test.runIf(server);

elsewhere.each([
  ['a server that is not there', { port: '1' }, 'ECONNREFUSED'],
  ['a database that is not there', { pathname: '/none' }, 'database "none" does not exist'],
])('%s ends the start with one sentence', async (_, change, reason) => {
  const url = String(Object.assign(new URL(server), { password: 'secret', ...change }));
  const start = openPostgres(url);
  await expect(start).rejects.toThrow(CannotStart);
  await expect(start).rejects.toThrow(/^The database that DATABASE_URL names can't be opened: [^\n]+\.$/);
  await expect(start).rejects.toThrow(reason);
  await expect(start).rejects.not.toThrow('secret');
});

elsewhere('a database that goes away is told apart, and asked again once it is back', async () => {
  const { database } = await openTestDatabase();
  const ask = () =>
    database.transaction((transaction) =>
      transaction.query<{ name: string }>('select current_database() as name'),
    );
  const { name } = (await ask()).rows[0]!;
  const operator = new Client(server);
  await operator.connect();
  await operator.query(`alter database "${name}" allow_connections false`);
  await operator.query(
    // The second argument makes the statement wait until the connections have ended.
    'select pg_terminate_backend(pid, 10000) from pg_stat_activity where datname = $1',
    [name],
  );
  await expect(ask()).rejects.toThrow(OutOfReach);
  await operator.query(`alter database "${name}" allow_connections true`);
  expect((await ask()).rows).toEqual([{ name }]);
  await operator.end();
  await database.close();
});

elsewhere('the server works without the rights of a superuser', async () => {
  const { database } = await openTestDatabase();
  const { rows } = await database.query(
    `select current_user as name, set_config('role', 'none', true), current_setting('is_superuser') as super`,
  );
  expect(rows).toMatchObject([{ name: 'varnelle_server', super: 'off' }]);
  await expect(database.query('create role intruder')).rejects.toThrow('permission denied');
  // Functions with `security definer` run with their owner's rights, so the superuser must not own any.
  const owned = await database.query(
    `select proname from pg_proc where pronamespace in ('public'::regnamespace, 'private'::regnamespace, 'auth'::regnamespace)
       and pg_get_userbyid(proowner) <> 'varnelle_server'`,
  );
  expect(owned.rows).toEqual([]);
  await database.close();
});

elsewhere('of two transactions that wait for each other, one starts anew', async () => {
  const { database } = await openTestDatabase();
  await database.transaction((transaction) =>
    transaction.exec(
      'create table counts (id int primary key, count int); insert into counts values (1, 0), (2, 0)',
    ),
  );
  let ready = 0;
  const count = (ids: number[]) =>
    database.transaction(async (transaction) => {
      for (const id of ids) {
        await transaction.query('update counts set count = count + 1 where id = $1', [id]);
        for (ready++; ready < 2;) await new Promise((resolve) => setTimeout(resolve, 5));
      }
    });
  await Promise.all([count([1, 2]), count([2, 1])]);
  const { rows } = await database.transaction((transaction) => transaction.query('select count from counts'));
  expect(rows).toEqual([{ count: 2 }, { count: 2 }]);
  await database.close();
});

elsewhere('servers that start at the same moment bring an empty database up to date together', async () => {
  const operator = new Client(server);
  await operator.connect();
  const name = `test_${crypto.randomUUID()}`;
  await operator.query(`create database "${name}"`);
  const url = String(new URL(name, server));
  const started = await Promise.all(Array.from({ length: 3 }, () => openPostgres(url)));
  expect(new Set(started.map(({ files }) => files)).size).toBe(1);
  await Promise.all(started.map((database) => database.close()));
  await operator.query(`drop database "${name}"`);
  await operator.end();
});
