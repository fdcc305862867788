// The time of community requests when the backend has many collectors.
import { randomUUID } from 'node:crypto';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { SignedIn } from '../server/backend/caller';
import { openDatabase, type Database } from '../server/backend/database';
import { measuredOnce, median, type Row } from './row';

const COLLECTORS = 2000;
const COPIES_EACH = 250;
/** The collectors are made in lots: one statement for all would need more memory than the embedded database has. */
const LOT = 100;
/**
 * Both the number of copies that collector 1 gets and the limit of `PULL`, so the pull returns a
 * full thousand.
 */
const PULLED = 1000;
const ROUNDS = 25;

/**
 * Builds an SQL expression, not an id: `person` may be a number or the name of a column. Person 42
 * gets the id that ends in 000000000042, and `ME` is written out to match person 1.
 */
const idOf = (person: string) => `('00000000-0000-4000-8000-' || lpad((${person})::text, 12, '0'))::uuid`;
const ME = '00000000-0000-4000-8000-000000000001';
const MY_SESSION = randomUUID();
/**
 * The timed statements run under these claims. The session id has to be the one that `fill` enters
 * into `auth.sessions`.
 */
const me: SignedIn = {
  role: 'authenticated',
  claims: {
    aud: 'authenticated',
    role: 'authenticated',
    sub: ME,
    email: 'one@cards.example',
    session_id: MY_SESSION,
    iat: 0,
    exp: 0,
  },
};

/** Everybody has a list and wishes, follows others, and has added something in most weeks of the year. */
async function fill(database: Database): Promise<void> {
  // `COLLECTORS` has to be a multiple of `LOT`, because every lot is made in full: 2,050
  // collectors would become 2,100.
  for (let first = 1; first <= COLLECTORS; first += LOT) {
    const people = `generate_series(${first}, ${first + LOT - 1}) as person`;
    // The order of the statements matters. `public.users` is only updated, so its rows must
    // already exist once `auth.users` is filled, and copies and wishes join the lists inserted
    // before them. Copies lie 34 hours apart, so the 250th is about 354 days old, while the
    // thousand of collector 1 reach back almost four years.
    await database.transaction((transaction) =>
      transaction.exec(`
        insert into auth.users (id, email, email_confirmed_at, created_at, updated_at)
          select ${idOf('person')}, person || '@cards.example', now(), now(), now() from ${people};
        update public.users set username = 'collector-' || person from ${people} where id = ${idOf('person')};
        insert into public.collections (user_id, name) select ${idOf('person')}, 'Cards' from ${people};
        insert into public.watchlists (user_id, name, is_default) select ${idOf('person')}, 'Wishes', true from ${people};
        insert into public.collection_items (user_id, client_id, collection_id, item_id, variant, quantity, created_at)
          select user_id, gen_random_uuid(), list.id, 1 + (copy * 37 + list.id * 11) % 20000, 'n', 1,
            now() - copy * interval '34 hours'
          from public.collections as list join ${people} on user_id = ${idOf('person')},
            generate_series(1, case when person = 1 then ${PULLED} else ${COPIES_EACH} end) as copy;
        insert into public.watchlist (user_id, client_id, watchlist_id, item_id)
          select user_id, gen_random_uuid(), list.id, 1 + (wish * 53 + list.id * 7) % 20000
          from public.watchlists as list join ${people} on user_id = ${idOf('person')}, generate_series(1, 50) as wish;
        insert into private.collector_figures (user_id, value_usd, cards, unique_cards, added, sets_completed)
          select ${idOf('person')}, person * 7, ${COPIES_EACH}, person % 250, person % 90, person % 7 from ${people};
        insert into private.collector_sets (user_id, set_id, is_complete)
          select ${idOf('person')}, (person + set * 13) % 150, set = 1 from ${people}, generate_series(1, 10) as set;`),
    );
  }
  // The database answers a signed-in collector only while their session stands.
  await database.query(
    `insert into auth.sessions (id, user_id, refreshed_at, created_at) values ($1, $2, now(), now())`,
    [MY_SESSION, ME],
  );
  // One in ten of those who are followed follows back.
  await database.transaction((transaction) =>
    transaction.exec(`
      insert into public.follows (follower_id, followee_id)
        select ${idOf('person')}, ${idOf(`1 + (person + step * 31) % ${COLLECTORS}`)}
        from generate_series(1, ${COLLECTORS}) as person, generate_series(1, 50) as step
        where (step * 31) % ${COLLECTORS} <> 0
        on conflict do nothing;
      insert into public.follows (follower_id, followee_id)
        select followee_id, follower_id from public.follows where follower_id = '${ME}' limit 10 on conflict do nothing;
      delete from private.stale_collectors;
      analyze;`),
  );
}

/**
 * The keys serve as names of the measured times too, and `question` picks its figure by them.
 */
const QUESTIONS = {
  feed: 'select public.get_feed()',
  leaderboard: `select public.get_leaderboard('unique', 'global')`,
  search: `select public.search_users('tor-19')`,
  trades: 'select public.get_trade_summary()',
} as const;
/**
 * Packs the rows into one JSON value in the database, so a pull is answered with a single row. It
 * is the yardstick for all the questions.
 */
const PULL = `select json_agg(copy) from (
  select * from public.collection_items where user_id = '${ME}' order by updated_at, id limit ${PULLED}) as copy`;

/**
 * Medians in milliseconds, one for each kind of statement.
 */
type Figures = Record<keyof typeof QUESTIONS | 'pull' | 'write' | 'silentWrite', number>;

async function measureAll(): Promise<Figures> {
  // Every run gets a fresh folder, which is deleted at the end even if a measurement fails.
  const folder = await mkdtemp(join(tmpdir(), 'varnelle-bench-'));
  const database = await openDatabase({ folder }, () => {});
  try {
    await fill(database);
    // Runs a statement as collector 1. What `database.as` does around the statement is part of the
    // time, equally for questions, pulls and writes.
    const time = async (statement: string, values: unknown[] = []) => {
      const start = performance.now();
      await database.as(me, (transaction) => transaction.query(statement, values));
      return performance.now() - start;
    };
    // Only these three need a list in advance. Those of the questions are created with their first
    // time.
    const times: Record<string, number[]> = { pull: [], write: [], silentWrite: [] };
    // A pull and all questions take turns in each round, so a slow spell of the machine hits both
    // sides of the comparison. They come before the writes, and thus read the tables just as
    // `fill` left them.
    for (let round = 0; round < ROUNDS; round++) {
      times.pull!.push(await time(PULL));
      for (const [name, question] of Object.entries(QUESTIONS))
        (times[name] ??= []).push(await time(question));
    }

    const { rows } = await database.query<{ id: string }>(
      'select id::text from public.collections where user_id = $1',
      [ME],
    );
    // Even rounds write with the trigger and odd ones without it, which gives 25 rounds and 125
    // times of each kind. Because they alternate, the growing table slows both alike.
    for (let round = 0; round < 2 * ROUNDS; round++) {
      const isSilent = round % 2 === 1;
      // Switched outside of `time`, so the change of the table isn't measured. The last round
      // leaves the trigger off, which affects nothing, as the database is then thrown away.
      await database.query(
        `alter table public.collection_items ${isSilent ? 'disable' : 'enable'} trigger note_additions`,
      );
      for (let write = 0; write < 5; write++) {
        // A new `client_id` for each write, so that none repeats the row of an earlier one.
        const row = { client_id: randomUUID(), item_id: 1 + write, variant: 'n', quantity: 1 };
        times[isSilent ? 'silentWrite' : 'write']!.push(
          await time('select public.upsert_collection_items($1, $2)', [rows[0]!.id, JSON.stringify([row])]),
        );
      }
    }
    return Object.fromEntries(Object.entries(times).map(([name, times]) => [name, median(times)])) as Figures;
  } finally {
    // The database has to let go of its files before their folder is removed.
    await database.close();
    await rm(folder, { recursive: true });
  }
}

/** All rows use the same database, since creating it takes longer than everything else. */
const measured = measuredOnce(measureAll);

/**
 * Builds the row of one question. A feed of 32 ms against a pull of 10 ms comes to a ratio of 3.2.
 */
const question = (name: string, asked: keyof typeof QUESTIONS): Row => ({
  name: `${name} among 2,000 collectors`,
  against: 'a pull of 1,000 own rows',
  unit: 'ms',
  good: 3.2,
  async measure(bench) {
    const { [asked]: measuredTime, pull } = await measured(bench);
    return { measured: measuredTime, against: pull };
  },
});

export const rows: Row[] = [
  question('The feed', 'feed'),
  question('A leaderboard', 'leaderboard'),
  question('A search for a user', 'search'),
  question('The trade summary', 'trades'),
  {
    name: 'A collection write that makes news',
    against: 'the same without feed events',
    unit: 'ms',
    good: 1.35,
    // Both figures come from the same call with the same kind of row, so what sets them apart is
    // the work of the trigger `note_additions`.
    async measure(bench) {
      const { write, silentWrite } = await measured(bench);
      return { measured: write, against: silentWrite };
    },
  },
];
