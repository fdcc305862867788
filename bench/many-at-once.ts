// How much the requests of others slow down a user who saves. Runs on a PostgreSQL server, as in production.
import { randomUUID } from 'node:crypto';
import { Agent, request } from 'node:http';
import { findPostgres, startPostgres } from '../scripts/postgres.mjs';
import { startOwnServer } from '../e2e/support/product';
import { AccessTokens } from '../server/backend/caller';
import { openDatabase, type Database } from '../server/backend/database';
import { openSecrets } from '../server/backend/secrets';
import { SETTINGS } from '../server/settings.js';
import { median, type Row } from './row';

const OTHERS = 200;
const COPIES_EACH = 200;
const SAVES = 60;

interface Person {
  token: string;
  list: number;
}

/** Creates users with a session and a list of copies. */
async function makePeople(database: Database): Promise<Person[]> {
  const secrets = await openSecrets('', database);
  const tokens = new AccessTokens(secrets, Date.now);
  // The series from 0 to 200 makes 201 people: the one whose saves are timed and the 200 others.
  // Each gets one session, whose id goes into the token.
  const { rows } = await database.query<{ user: string; session: string; list: number }>(`
    with people as (
      insert into auth.users (email, email_confirmed_at, created_at, updated_at)
        select person || '@cards.example', now(), now(), now() from generate_series(0, ${OTHERS}) as person returning id
    ), sessions as (
      insert into auth.sessions (user_id, refreshed_at, created_at) select id, now(), now() from people returning *
    ) select user_id as user, id as session, 0 as list from sessions`);
  // Relies on public.users having a row for each new account. An account without one would get no
  // list, and its saves would lack a collection id.
  await database.query(`insert into public.collections (user_id, name) select id, 'Cards' from public.users`);
  // Spreads the copies over the catalogue: copy 1 of list 1 is card 1 + 48 = 49. Within a list no
  // card repeats, since 200 steps of 37 cover 7,400 numbers, fewer than 20,000.
  await database.query(`
    insert into public.collection_items (user_id, client_id, collection_id, item_id, variant, quantity)
      select user_id, gen_random_uuid(), id, 1 + (copy * 37 + id * 11) % 20000, 'n', 1
      from public.collections, generate_series(1, ${COPIES_EACH}) as copy`);
  const { rows: lists } = await database.query<{ id: number; user_id: string }>(
    'select id, user_id from public.collections',
  );
  // The queries promise no common order, so lists are matched to people by user id and not by
  // position.
  const listOf = new Map(lists.map(({ id, user_id }) => [user_id, id]));
  // Token times count in seconds, while Date.now() gives milliseconds. An hour of validity has to
  // outlast the whole measurement.
  const now = Math.floor(Date.now() / 1000);
  return rows.map(({ user, session }) => ({
    token: tokens.write({
      aud: 'authenticated',
      role: 'authenticated',
      sub: user,
      email: '',
      session_id: session,
      iat: now,
      exp: now + 3600,
    }),
    list: listOf.get(user)!,
  }));
}

/** A phone keeps its connection. */
const agent = new Agent({ keepAlive: true, maxSockets: Infinity });

/**
 * Sends a POST if there is a body and a GET otherwise. Any status but 200 rejects, so that quick
 * refusals can't pass for quick answers.
 */
const ask = (address: string, { token }: Person, path: string, body?: object) =>
  new Promise<void>((resolve, reject) => {
    const asked = request(`${address}/rest/v1/${path}`, {
      agent,
      method: body ? 'POST' : 'GET',
      headers: {
        apikey: SETTINGS.VARNELLE_BACKEND_KEY.default,
        authorization: `Bearer ${token}`,
        'content-type': 'application/json',
      },
    });
    asked.on('error', reject).on('response', (answer) => {
      // The answer has to be read to its end, even though its content isn't used. Otherwise 'end'
      // never comes and the connection isn't free for the next request.
      answer.resume().on('end', () => {
        if (answer.statusCode === 200) resolve();
        else reject(new Error(`A request among many ended with ${answer.statusCode}`));
      });
    });
    asked.end(body && JSON.stringify(body));
  });

/**
 * A new client_id each time makes every save send another copy, so the lists grow while the
 * measurement runs.
 */
const save = (address: string, person: Person) =>
  ask(address, person, 'rpc/upsert_collection_items', {
    p_collection_id: person.list,
    p_rows: [{ client_id: randomUUID(), item_id: 7, variant: 'n', quantity: 1 }],
  });

const pull = (address: string, person: Person) =>
  ask(address, person, 'collection_items?select=*&order=updated_at.asc,id.asc&limit=1000');

/**
 * One save starts after the other has ended, so each time is that of a single request from sending
 * to the end of the answer.
 */
async function timeSaves(address: string, person: Person): Promise<number> {
  const times: number[] = [];
  for (let saved = 0; saved < SAVES; saved++) {
    const start = performance.now();
    await save(address, person);
    times.push(performance.now() - start);
  }
  return median(times);
}

/**
 * Without a PostgreSQL installation the list is empty, and the table simply lacks this row.
 */
export const manyAtOnce: Row[] = findPostgres()
  ? [
      {
        name: 'A save beside 200 others at work',
        against: 'the same save alone',
        unit: 'ms',
        good: 3,
        async measure({ program }) {
          const postgres = await startPostgres(findPostgres()!);
          const server = await startOwnServer(program, { DATABASE_URL: postgres.url });
          try {
            const database = await openDatabase({ folder: '', url: postgres.url }, () => {});
            // The first person is the one who is timed. The connection for the preparation is
            // closed before any request, even if the preparation fails.
            const [me, ...others] = await makePeople(database).finally(() => database.close());
            // A first run whose result is dropped, so that the baseline isn't burdened with
            // opening connections and filling caches.
            await timeSaves(server.address, me!);
            const against = await timeSaves(server.address, me!);
            let isOver = false;
            // Each of the others has one request under way at a time, first a pull and then a
            // save, so about 200 compete with the timed one.
            const work = others.map(async (person) => {
              while (!isOver) {
                await pull(server.address, person);
                await save(server.address, person);
              }
            });
            const measured = await timeSaves(server.address, me!);
            isOver = true;
            // Everybody finishes the current turn before the server stops, as a request cut off
            // midway would reject.
            await Promise.all(work);
            return { measured, against };
          } finally {
            // The server goes first, since it still uses the database.
            await server.stop();
            await postgres.stop();
          }
        },
      },
    ]
  : [];
