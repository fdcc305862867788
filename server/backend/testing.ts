// Opens a backend for a test file, with clients that call it without a network. The same tests run on the embedded
// database and on a PostgreSQL server.
import { createClient, type FunctionsHttpError, type SupabaseClient } from '@supabase/supabase-js';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Client } from 'pg';
import { inject } from 'vitest';
import { senderAt } from '../http/sender.ts';
import type { Mail } from './accounts/accounts.ts';
import { openDatabase, type Database } from './database.ts';
import { openBackend, type Backend, type BackendOptions } from './index.ts';

export const KEY = 'sb_publishable_test';
/** The password of every user that `signedIn` creates. */
export const PASSWORD = 'a card in the hand';

export interface TestBackend {
  service: Backend;
  /** Milliseconds that the backend's clock is ahead. */
  ahead: number;
  mails: Mail[];
  /** A client without a session; `sender` is its network address. */
  client(sender?: string): SupabaseClient;
  /** A client with a user of its own signed in. */
  signedIn(name: string): Promise<{ client: SupabaseClient; id: string }>;
  /** The code of the latest mail to an address. */
  codeFor(email: string): string;
  /** Counts the rows in all tables that contain each of the texts. */
  rowsNaming(...texts: string[]): Promise<number[]>;
  reopen(): Promise<void>;
  /** Opens another server with a data folder of its own, on the same database or another one. */
  openAnother(folder: string, url?: string): Promise<Backend>;
  /** The database's address, if it is on a PostgreSQL server. */
  url: string | undefined;
  close(): Promise<void>;
}

export async function openTestBackend({
  worthByDay = async () => ({ points: [], truncated: false }),
  appraise = async (copies) => copies.map(() => ({ usd: null, set: null })),
  placesOf = async (ids) => ids.map(() => null),
  quotes = async (versions) => versions.map(() => null),
  movers = async () => [],
  services,
}: Partial<
  Pick<BackendOptions, 'worthByDay' | 'appraise' | 'placesOf' | 'quotes' | 'movers' | 'services'>
> = {}): Promise<TestBackend> {
  const { folder, url, remove } = await newPlace();
  const open = (data = folder, databaseUrl = url) =>
    openBackend({
      data,
      databaseUrl,
      key: KEY,
      say: () => {},
      reachMail: async () => {},
      sendMail: async (mail) => void backend.mails.push(mail),
      worthByDay,
      appraise,
      collectibles: async () => [],
      placesOf,
      portrait: async () => undefined,
      quotes,
      movers,
      services,
      now: () => Date.now() + backend.ahead,
    });
  const backend: TestBackend = {
    service: undefined as never,
    ahead: 0,
    mails: [],
    client: (sender = '') => clientOf((request) => backend.service.handle(request, senderAt(sender))),
    async signedIn(name) {
      const client = backend.client();
      const email = `${name}@cards.example`;
      await client.auth.signUp({ email, password: PASSWORD });
      const { data } = await client.auth.verifyOtp({ email, token: backend.codeFor(email), type: 'signup' });
      if (!data.user) throw new Error(`${email} could not sign up`);
      return { client, id: data.user.id };
    },
    codeFor(email) {
      const mail = backend.mails.findLast(({ to }) => to === email);
      return /\d{8}/.exec(mail?.text ?? '')?.[0] ?? 'no mail';
    },
    async rowsNaming(...texts) {
      await backend.service.close();
      const database = await openDatabase({ folder, url }, () => {});
      const counts = await database.transaction(async (transaction) => {
        const tables = await transaction.query<{ name: string }>(
          `select format('%I.%I', schemaname, tablename) as name from pg_tables
           where schemaname not in ('pg_catalog', 'information_schema')`,
        );
        const counts = texts.map(() => 0);
        for (const { name } of tables.rows)
          for (const [index, text] of texts.entries()) {
            const { rows } = await transaction.query(
              `select from ${name} as entry where position($1 in entry::text) > 0`,
              [text],
            );
            counts[index]! += rows.length;
          }
        return counts;
      });
      await database.close();
      backend.service = await open();
      return counts;
    },
    async reopen() {
      await backend.service.close();
      backend.service = await open();
    },
    openAnother: open,
    url,
    async close() {
      await backend.service.close();
      await remove();
    },
  };
  backend.service = await open();
  return backend;
}

/** The head of a photo of one pixel, which the backend reads, with any content behind it. */
export const photo = (content: Uint8Array = new Uint8Array()) =>
  Uint8Array.from([0xff, 0xd8, 0xff, 0xc0, 0, 11, 8, 0, 1, 0, 1, ...content]);

/** Calls a function of the backend, and returns its answer even when the call is refused. */
export async function callFunction(client: SupabaseClient, name: string, body: object = {}) {
  const { data, error } = await client.functions.invoke(name, { body });
  return error ? await (error as FunctionsHttpError).context.json() : data;
}

/** Adds a list with one copy of each card, unless a row says otherwise. */
export async function addList(client: SupabaseClient, list: object, rows: object[]): Promise<number> {
  const { data } = await client.from('collections').insert(list).select('id').single();
  await client.rpc('upsert_collection_items', {
    p_collection_id: data!.id,
    p_rows: rows.map((row) => ({ client_id: crypto.randomUUID(), quantity: 1, ...row })),
  });
  return data!.id;
}

/** Opens a database without a backend. `close` also deletes it. */
export async function openTestDatabase(): Promise<{ database: Database; folder: string }> {
  const { folder, url, remove } = await newPlace();
  const database = await openDatabase({ folder, url }, () => {});
  return { folder, database: { ...database, close: () => database.close().then(remove) } };
}

async function newPlace() {
  const parent = await mkdtemp(join(tmpdir(), 'varnelle-backend-'));
  const server = inject('postgres');
  const name = `test_${crypto.randomUUID()}`;
  const order = async (text: string) => {
    const client = new Client(server);
    await client.connect();
    await client.query(text);
    await client.end();
  };
  if (server) await order(`create database "${name}" template varnelle owner keeper`);
  return {
    // A folder that doesn't exist yet, as at the first start.
    folder: join(parent, 'backend'),
    url: server && String(Object.assign(new URL(name, server), { username: 'keeper' })),
    async remove() {
      if (server) await order(`drop database "${name}" with (force)`);
      await rm(parent, { recursive: true });
    },
  };
}

/** Rights are in the order in which they were given. */
const sorted = (rights: string) => `array(select unnest(${rights})::text order by 1)`;

/** Every definition and right in a database as a line of text. The order of columns may differ: statements name them. */
export const DEFINITIONS = `
  with own as (
    select oid, nspname from pg_namespace
    where nspname !~ '^pg_' and nspname not in ('information_schema', 'migrations')
  ), relations as (
    select pg_class.*, oid::regclass::text as name from pg_class where relnamespace in (select oid from own)
  )
  select concat_ws(' ', 'schema', nspname, nspowner::regrole, ${sorted('nspacl')}) as line
    from pg_namespace where oid in (select oid from own)
  union all select concat_ws(' ', 'default rights', defaclrole::regrole, defaclnamespace::regnamespace, defaclobjtype, ${sorted('defaclacl')})
    from pg_default_acl
  union all select concat_ws(' ', relkind, name, relowner::regrole, relrowsecurity, relforcerowsecurity, reloptions, ${sorted('relacl')},
    case when relkind in ('v', 'm') then pg_get_viewdef(oid) end) from relations
  union all select concat_ws(' ', 'column', name, attname, format_type(atttypid, atttypmod),
    attnotnull, attidentity, attgenerated, attacl, pg_get_expr(adbin, adrelid))
    from pg_attribute join relations on relations.oid = attrelid
    left join pg_attrdef on adrelid = attrelid and adnum = attnum where attnum > 0 and not attisdropped
  union all select concat_ws(' ', 'constraint', conrelid::regclass, conname, pg_get_constraintdef(oid))
    from pg_constraint where connamespace in (select oid from own)
  union all select pg_get_indexdef(indexrelid) from pg_index where indrelid in (select oid from relations)
  union all select pg_get_triggerdef(oid) from pg_trigger where tgrelid in (select oid from relations) and not tgisinternal
  union all select concat_ws(' ', 'policy', to_jsonb(pg_policies)) from pg_policies
  union all select concat_ws(' ', pg_get_functiondef(oid), proowner::regrole, ${sorted('proacl')})
    from pg_proc where pronamespace in (select oid from own) and prokind <> 'a'
  order by line`;

export const clientOf = (handle: (request: Request) => Promise<Response>, token?: string): SupabaseClient =>
  createClient('http://backend.test', KEY, {
    ...(token && { accessToken: async () => token }),
    auth: { autoRefreshToken: false, persistSession: false, storageKey: crypto.randomUUID() },
    // The client library wants a WebSocket class even if it is never used, and Node 20 has none.
    realtime: { transport: class {} as never },
    global: { fetch: (input, init) => handle(new Request(input, init)) },
  });
