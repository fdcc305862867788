/**
 * Owns the database files: the page's asynchronous connections run here, and here the durable copies of its
 * resident databases are kept, so that one statement can join both.
 */
import { Connection } from './connection';
import { explain, Files } from './files';
import { DurableCopy } from './durableCopy';
import { pack, type Answer, type Calls, type Question } from '../messages';
import type { Statements } from '../statements';

type Answers = {
  [Name in keyof Calls]: (...details: Parameters<Calls[Name]>) => Promise<ReturnType<Calls[Name]>>;
};

const opening = Files.open();
const connections = new Map<number, Connection>();
const durableCopies = new Map<string, Promise<DurableCopy>>();
/** Begins with the time: a worker that takes the place of another must not know the connections of the earlier one. */
let last = Date.now();

function connection(id: number): Connection {
  const found = connections.get(id);
  if (!found) throw new Error('This connection was closed');
  return found;
}

/** Opened once and then kept. */
function durableCopyOf(name: string): Promise<DurableCopy> {
  const open = async () => {
    const files = await opening;
    return new DurableCopy(files.engine, await Connection.open(files, name, false));
  };
  const kept = durableCopies.get(name);
  if (kept) return kept;
  const opened = open();
  durableCopies.set(name, opened);
  opened.catch(() => durableCopies.delete(name));
  return opened;
}

const work = <Result>(id: number, inside: boolean, job: (statements: Statements) => Result) =>
  inside ? connection(id).inTransaction(job) : connection(id).inTurn(job);

const answers: Answers = {
  async open(place, readOnly) {
    const opened = await Connection.open(await opening, place, readOnly);
    connections.set(++last, opened);
    return last;
  },

  async close(id) {
    const closing = connection(id);
    connections.delete(id);
    await closing.close();
  },

  async remove(name) {
    const files = await opening;
    const path = `/${name}`;
    const open = durableCopies.has(name) || [...connections.values()].some((each) => each.uses(path));
    if (open) throw new Error(`${name} is still open`);
    await files.demandFiles();
    files.remove(path);
  },

  attach: async (id, place, as) => connection(id).attach(place, as),
  detach: async (id, as) => connection(id).detach(as),

  begin: async (id) => connection(id).inTurn(() => connection(id).begin()),
  commit: async (id) => connection(id).inTransaction((statements) => void statements.run('COMMIT')),
  rollback: async (id) => connection(id).inTurn(() => connection(id).rollBack()),

  script: async (id, inside, sql) => work(id, inside, (statements) => statements.script(sql)),
  run: async (id, inside, sql, parameters) =>
    work(id, inside, (statements) => statements.run(sql, parameters)),
  runMany: async (id, inside, sql, rows) => {
    const job = (statements: Statements) => statements.runMany(sql, rows);
    return inside ? connection(id).inTransaction(job) : connection(id).atomically(job);
  },
  first: async (id, inside, sql, parameters) =>
    work(id, inside, (statements) => statements.first(sql, parameters)),
  all: async (id, inside, sql, parameters) =>
    work(id, inside, (statements) => statements.all(sql, parameters)),

  async check() {
    for (const copy of durableCopies.values()) await (await copy).heal();
  },

  async load(name) {
    // A damaged file goes to the page as it is: there the app learns of it and decides.
    await (await durableCopyOf(name)).heal().catch(() => {});
    return (await opening).bytes(`/${name}`);
  },
  verify: async (name) => (await durableCopyOf(name)).verify(),

  savePatches: async (name, first, patches) => (await durableCopyOf(name)).savePatches(first, patches),
  saveImage: async (name, image) => (await durableCopyOf(name)).saveImage(image),
};

addEventListener('message', async ({ data }: MessageEvent<Question>) => {
  const { id, call, details } = data;
  const answer: Answer = { id };
  try {
    answer.result = await (answers[call] as (...details: unknown[]) => Promise<unknown>)(...details);
  } catch (error) {
    answer.failure = pack(explain(error));
  }
  postMessage(answer, bytesIn(call, answer.result));
});

/** A stored database, or the bytes of a single row: copying them would hold the page up. */
function bytesIn(call: keyof Calls, result: unknown): ArrayBuffer[] {
  const values = call === 'load' ? [result] : call === 'first' ? Object.values(result ?? {}) : [];
  return values.flatMap((value) => (value instanceof Uint8Array ? [value.buffer as ArrayBuffer] : []));
}
