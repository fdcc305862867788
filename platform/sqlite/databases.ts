/** Databases that a worker owns, in files; every call is answered later. */
import { call } from './call';
import type { Place } from './messages';
import type { Parameters, Row } from './statements';

/** The queries that run on a connection and within an open transaction alike. */
export interface Queries {
  /** Several statements at once, without parameters. */
  script(sql: string): Promise<void>;
  /** Returns how many rows it changed. */
  run(sql: string, parameters?: Parameters): Promise<number>;
  /** Runs the statement once for each row of parameters. Outside a transaction, either all succeed or none is kept. */
  runMany(sql: string, rows: readonly Parameters[]): Promise<void>;
  first<Found = Row>(sql: string, parameters?: Parameters): Promise<Found | undefined>;
  all<Found = Row>(sql: string, parameters?: Parameters): Promise<Found[]>;
}

export interface Connection extends Queries {
  /**
   * Commits when the work is done, or rolls back and fails with it. The work must use the queries it is given:
   * the connection itself lets nobody in until the transaction is over.
   */
  transaction<Result>(work: (queries: Queries) => Promise<Result>): Promise<Result>;
  attach(place: Place, as: string): Promise<void>;
  detach(as: string): Promise<void>;
  close(): Promise<void>;
}

/** Makes the file when it is missing, unless it is only to be read. */
export async function openDatabase(place: Place, { readOnly = false } = {}): Promise<Connection> {
  const id = await call('open', [place, readOnly]);
  let turn: Promise<unknown> = Promise.resolve();
  let transactions = 0;

  /** Queries leave at once and in order. Only while a transaction is open do they wait for its end. */
  const ask: Asking = (question) => (transactions ? turn.then(question) : question());

  async function transact<Result>(work: (queries: Queries) => Promise<Result>): Promise<Result> {
    let over = false;
    const inside: Asking = async (question) => {
      if (over) throw new Error('This transaction is over');
      return question();
    };
    await call('begin', [id]);
    try {
      const result = await work(queries(id, true, inside));
      over = true;
      await call('commit', [id]);
      return result;
    } catch (error) {
      over = true;
      await call('rollback', [id]);
      throw error;
    }
  }

  return {
    ...queries(id, false, ask),
    transaction(work) {
      transactions++;
      const result = turn.then(() => transact(work)).finally(() => transactions--);
      turn = result.catch(() => {});
      return result;
    },
    attach: (other, as) => ask(() => call('attach', [id, other, as])),
    detach: (as) => ask(() => call('detach', [id, as])),
    close: () => ask(() => call('close', [id])),
  };
}

/** Deletes a database file. Fails while a connection to it is open. */
export const deleteDatabase = (name: string): Promise<void> => call('remove', [name]);

type Asking = <Result>(question: () => Promise<Result>) => Promise<Result>;

const queries = (id: number, inside: boolean, ask: Asking): Queries => ({
  script: (sql) => ask(() => call('script', [id, inside, sql])),
  run: (sql, parameters) => ask(() => call('run', [id, inside, sql, parameters])),
  runMany: (sql, rows) => ask(() => call('runMany', [id, inside, sql, rows])),
  first: <Found>(sql: string, parameters?: Parameters) =>
    ask(() => call('first', [id, inside, sql, parameters]) as Promise<Found | undefined>),
  all: <Found>(sql: string, parameters?: Parameters) =>
    ask(() => call('all', [id, inside, sql, parameters]) as Promise<Found[]>),
});
