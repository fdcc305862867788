/*
 * Runs `openPostgres` and the transactions it hands out against a real PostgreSQL server: refused
 * starts, lost connections, deadlocks, ownership, migrations and TLS. The server's address comes
 * from the test setup, and without one the whole suite is skipped. A single superuser connection,
 * `operator`, stays outside the databases under test and makes them, drops them, ends their
 * sessions and changes server settings. Tests that need a certain owner get a database from
 * `withNewDatabase`, others from `openTestDatabase`.
 */
import { execFileSync } from 'node:child_process';
import { chownSync, statSync } from 'node:fs';
import { connect, createServer, type AddressInfo } from 'node:net';
import { join } from 'node:path';
import { Client } from 'pg';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { CannotStart } from '../../settings.js';
import type { Connection, Transact, Transaction } from '../database.ts';
import { MIGRATIONS, migrate } from '../migrations.ts';
import { OutOfReach } from '../outOfReach.ts';
import { DEFINITIONS, openTestDatabase } from '../testing.ts';
import { openPostgres } from './postgres.ts';

/**
 * The exclamation mark only satisfies the type checker. The value may be missing, which is why the
 * hooks below check for it and `elsewhere` skips.
 */
const server = inject('postgres')!;
const elsewhere = test.runIf(server);

let operator: Client;
beforeAll(async () => {
  if (!server) return;
  operator = new Client(server);
  await operator.connect();
});
afterAll(() => operator?.end());

/** The address of a database for a user, who is the server's superuser unless named. */
const addressOf = (database: string, username = 'postgres', parameters = '') =>
  String(Object.assign(new URL(`/${database}?${parameters}`, server), { username }));

/** Opens a new database, which belongs to the user, and removes it after the work. */
async function withNewDatabase(owner: string, work: (name: string) => Promise<void>) {
  // The name goes into the SQL without quotes, so the hyphens of the UUID have to go.
  const name = `test_${crypto.randomUUID().replaceAll('-', '')}`;
  await operator.query(`create database ${name} owner ${owner}`);
  // Runs after a failed test too. With `force` the server ends sessions that are still open, which
  // would otherwise make it refuse the drop.
  await work(name).finally(() => operator.query(`drop database ${name} with (force)`));
}

const definitionsOf = async ({ transaction }: Pick<Connection, 'transaction'>) =>
  (await transaction((inside) => inside.query<{ line: string }>(DEFINITIONS))).rows.map(({ line }) => line);

elsewhere.each([
  ['a server that is not there', { port: '1' }, 'ECONNREFUSED'],
  ['a database that is not there', { pathname: '/none' }, 'database "none" does not exist'],
])('%s ends the start with one sentence', async (_, change, reason) => {
  // Assigning to a URL runs its setters, so each case replaces one part of a working address. The
  // password is there for the last check, that the message doesn't reveal it.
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
  // This comes before the sessions are ended: it refuses new connections but keeps existing ones,
  // so in the other order a new one could slip in between.
  await operator.query(`alter database "${name}" allow_connections false`);
  await operator.query(
    // The second argument makes the statement wait until the connections have ended.
    'select pg_terminate_backend(pid, 10000) from pg_stat_activity where datname = $1',
    [name],
  );
  await expect(ask()).rejects.toThrow(OutOfReach);
  await operator.query(`alter database "${name}" allow_connections true`);
  // The same `database` object has to recover by itself; nothing is opened again.
  expect((await ask()).rows).toEqual([{ name }]);
  await database.close();
});

elsewhere('the server works without the rights of a superuser', async () => {
  const { database } = await openTestDatabase();
  // The role is read first and then reset for this transaction, so that `is_superuser` tells about
  // the user who logged in and not about the owner role.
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
  // Counts the updates that are done, across both transactions. One holds row 1 and the other row
  // 2 before either goes on to the row of the other, so the deadlock is certain. The one that is
  // run again finds the count at 2 or more and doesn't wait.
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
  // Each row gets one from each transaction. A 1 would mean that the aborted work was not
  // repeated, a 3 that its first attempt was kept.
  expect(rows).toEqual([{ count: 2 }, { count: 2 }]);
  await database.close();
});

elsewhere('servers that start at the same moment bring an empty database up to date together', () =>
  withNewDatabase('keeper', async (name) => {
    const url = addressOf(name, 'keeper');
    const started = await Promise.all(Array.from({ length: 3 }, () => openPostgres(url)));
    expect(new Set(started.map(({ files }) => files)).size).toBe(1);
    await Promise.all(started.map((database) => database.close()));
  }),
);

elsewhere(
  'a database that a superuser has made ends the same as a new one, and goes on without a superuser',
  () =>
    withNewDatabase('postgres', async (name) => {
      const superuser = new Client(addressOf(name));
      await superuser.connect();
      // Without values, the client's `query` accepts several statements in one text, so it can
      // stand in for `exec` as well.
      const inside = { query: superuser.query.bind(superuser), exec: superuser.query.bind(superuser) };
      const bySuperuser: Transact = async (work) => {
        await superuser.query('begin');
        const result = await work(inside as unknown as Transaction);
        await superuser.query('commit');
        return result;
      };
      // Leaves out the latest migrations to get a database of an earlier state: `sql/0816` stays,
      // while `sql/0817` to `sql/0899` and `hosted/0064` to `hosted/0069` are dropped.
      // `openPostgres` has to add them below.
      const before = Object.entries(MIGRATIONS).filter(
        ([path]) => !/hosted\/006[4-9]|sql\/08(1[7-9]|[2-9])/.test(path),
      );
      await migrate(bySuperuser, Object.fromEntries(before));
      await superuser.query('select migrations.hand_over()');
      await superuser.end();

      const { database: fresh } = await openTestDatabase();
      const expected = await definitionsOf(fresh);
      await fresh.close();
      const asUntilNow = await openPostgres(addressOf(name));
      expect(await definitionsOf(asUntilNow)).toEqual(expected);
      await asUntilNow.close();
      // Comes after the start as superuser on purpose: by then nothing may be left to do that
      // needs more rights than `keeper` has.
      const asKeeper = await openPostgres(addressOf(name, 'keeper'));
      expect(await definitionsOf(asKeeper)).toEqual(expected);
      await asKeeper.close();
    }),
);

elsewhere('a user who may make no roles is told what an administrator has to run', async () => {
  await operator.query('create role guest login');
  await withNewDatabase('guest', async (name) => {
    const url = addressOf(name, 'guest');
    const { message } = await openPostgres(url).then(
      () => expect.unreachable(),
      (error: Error) => error,
    );
    // Takes what stands between the colon and the final full stop. Without a match `statements` is
    // undefined, and the next check fails.
    const [, statements] = /An administrator runs in it once: (.*)\.$/.exec(message) ?? [];
    expect(statements).toContain('grant varnelle_server to guest;');
    const administrator = new Client(addressOf(name));
    await administrator.connect();
    // Runs the text exactly as the message gives it, in the same database, since changes of owner
    // apply only to the database one is connected to. The start after it shows that the statements
    // suffice.
    await administrator.query(statements!);
    await administrator.end();
    await (await openPostgres(url)).close();
  });
  // Roles belong to the whole server and outlive the database. This one can go only after the
  // database that it owns.
  await operator.query('drop role guest');
});

/** A way to the server that cuts the connection on which a text passes first. The text still arrives, or it doesn't. */
async function openCuttingProxy() {
  // Shared with the test, which sets the text to look for. While `at` is empty, everything passes.
  const cut = { at: '', arrives: false };
  const proxy = createServer((client) => {
    const { hostname, port } = new URL(server);
    const database = connect(Number(port), hostname);
    // In Node an `error` event without a listener would end the process. The `close` that follows
    // takes the other side down too.
    database.on('error', () => {}).on('close', () => client.destroy());
    database.on('data', (answer) => client.writable && client.write(answer));
    client.on('error', () => {}).on('close', () => database.end());
    client.on('data', (request) => {
      const isCut = cut.at && request.includes(cut.at);
      // With `arrives` the server still gets the request and only its answer is lost; without it
      // the server never sees the request.
      if (!isCut || cut.arrives) database.write(request);
      if (!isCut) return;
      // Cleared before the cut, so that the repeated attempt gets through on its new connection.
      cut.at = '';
      client.destroy();
    });
  });
  await new Promise<void>((resolve) => proxy.listen(0, '127.0.0.1', resolve));
  return { cut, port: (proxy.address() as AddressInfo).port, close: () => proxy.close() };
}

elsewhere('a connection that is cut costs no answer, and nothing is written twice', () =>
  withNewDatabase('keeper', async (name) => {
    const { cut, port, close } = await openCuttingProxy();
    const database = await openPostgres(String(Object.assign(new URL(addressOf(name, 'keeper')), { port })));
    await database.transaction((inside) =>
      inside.exec('create table marks (id int generated always as identity)'),
    );
    // Counts within the same transaction as the insert, so the result includes its own row and
    // shows at once whether an earlier round wrote twice.
    const mark = () =>
      database.transaction(async (inside) => {
        await inside.query('insert into marks default values');
        return (await inside.query<{ count: number }>('select count(*) from marks')).rows[0]!.count;
      });
    // In the first three cases nothing was committed, so the work must run again. In the last the
    // commit took effect but its answer was lost: the fourth round must give 4, and running the
    // work blindly again would give 5.
    const cuts: [at: string, arrives: boolean][] = [
      ['begin', false],
      ['insert', true],
      ['commit', false],
      ['commit', true],
    ];
    for (const [index, [at, arrives]] of cuts.entries()) {
      Object.assign(cut, { at, arrives });
      expect([at, arrives, await mark()]).toEqual([at, arrives, index + 1]);
      // Only the proxy empties this, so it proves that the cut took place.
      expect(cut.at).toBe('');
    }
    // All that the pool keeps ready, as a host does with idle connections.
    await Promise.all(Array.from({ length: 10 }, mark));
    await operator.query('select pg_terminate_backend(pid) from pg_stat_activity where datname = $1', [name]);
    await Promise.all(Array.from({ length: 10 }, mark));
    // 4 rows from the cuts, 10 from before the sessions were ended, 10 from after, and this one:
    // 25.
    expect(await mark()).toBe(cuts.length + 21);
    await database.close();
    close();
  }),
);

elsewhere('a host may ask for TLS, with a certificate that it made itself', async () => {
  // By default the server looks for `server.crt` and `server.key` in its data folder, so the files
  // are made there.
  const folder = (await operator.query<{ data_directory: string }>('show data_directory')).rows[0]!
    .data_directory;
  const make = (name: string) => {
    const [certificate, key] = [join(folder, `${name}.crt`), join(folder, `${name}.key`)];
    const asked = ['req', '-x509', '-newkey', 'rsa:2048', '-nodes', '-subj', `/CN=${name}`, '-days', '2'];
    execFileSync('openssl', [...asked, '-out', certificate, '-keyout', key], { stdio: 'ignore' });
    const { uid, gid } = statSync(folder);
    // PostgreSQL refuses a private key that belongs to some other ordinary user, so the key gets
    // the owner of the data folder.
    chownSync(key, uid, gid);
    return certificate;
  };
  const [own, other] = [make('server'), make('other')];
  const open = async (parameters: string) => {
    const database = await openPostgres(addressOf('varnelle', 'keeper', parameters));
    // Asked while the database is still open, since a session leaves this view when it ends. The
    // operator connected before TLS was on and isn't counted.
    const { rows } = await operator.query('select from pg_stat_ssl where ssl');
    await database.close();
    return rows.length;
  };
  await expect(open('sslmode=require')).rejects.toThrow('does not support SSL');
  await operator.query('alter system set ssl = on');
  await operator.query('select pg_reload_conf()');
  // The reload only signals the server, which takes up the setting a moment later.
  await expect.poll(async () => (await operator.query('show ssl')).rows).toEqual([{ ssl: 'on' }]);
  for (const parameters of [
    'sslmode=require',
    `sslmode=require&sslrootcert=${own}`,
    `sslmode=verify-ca&sslrootcert=${own}`,
  ])
    expect(await open(parameters)).toBeGreaterThan(0);
  // Naming a root certificate makes even `require` check the server's certificate, so the wrong
  // one is refused. `verify-full` without one has no reason to accept a self-signed certificate.
  for (const parameters of [`sslmode=require&sslrootcert=${other}`, 'sslmode=verify-full'])
    await expect(open(parameters)).rejects.toThrow('self-signed certificate');
});
