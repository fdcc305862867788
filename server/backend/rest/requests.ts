// Requests under /rest/v1/: tables and procedures, in the forms that the hosted service's public client speaks.
import type { Sender } from '../../http/sender.ts';
import { TokenRefused, callerOf, type AccessTokens, type Caller } from '../caller.ts';
import { named, type RateLimits, type SenderLimit } from '../accounts/rateLimits.ts';
import type { Database, Transaction } from '../database.ts';
import { call } from './procedures.ts';
import { Refusal, refusalOf } from './refusal.ts';
import type { Schema, Table } from './schema.ts';
import { Parameters, quote } from './statement.ts';
import { count, insert, read, selection, update, type Statement } from './tables.ts';

/**
 * What the functions below need of a request. readRequest builds it once, since the body of a
 * request can be read only once.
 */
interface Asked {
  method: string;
  query: URLSearchParams;
  /**
   * Any kind of JSON, so its shape is checked where it is used. Without a text it is {}, which
   * lets a procedure without arguments be called with an empty body.
   */
  body: unknown;
  /** Whether the request wants exactly one row, without a list around it. */
  one: boolean;
  prefers(preference: string): boolean;
}

interface Rows {
  /** The rows as JSON, as Postgres writes them. */
  text: string;
  length: number;
}

/**
 * The most rows that one request may add or change, since other requests wait meanwhile. A whole scan list has 4,000 rows; a
 * thousand cards with all their copies have more.
 */
const MOST_ROWS = 10_000;
/** JSON of some thousand levels leaves the embedded database in a failed transaction, and the next request fails too. */
const MOST_LEVELS = 100;

interface Parts {
  database: Database;
  schema: Schema;
  limits: Pick<RateLimits, 'takeFrom'>;
  tokens: AccessTokens;
  key: string;
}

/**
 * Rate limits for procedures that anyone may call without an account. A household or office may share one network.
 */
const ANONYMOUS_LIMITS: Record<string, SenderLimit> = {
  report_tool_sessions: {
    kind: 'reports of tools',
    most: { network: 60, customer: 200 },
    minutes: 24 * 60,
  },
};

/**
 * Returns the handler. The work for a table or procedure runs in one transaction in the caller's
 * name, so a refusal thrown in there also undoes what the request has changed.
 */
export function answerTables({ database, schema, limits, tokens, key }: Parts) {
  return async (
    request: Request,
    path: string,
    query: URLSearchParams,
    sender: Sender,
  ): Promise<Response> => {
    // A request without a path only checks whether the service can be reached.
    if (path === '') return new Response();
    // Set before the `try`, since the `catch` needs a caller even if callerOf throws.
    let caller: Caller = { role: 'anon', claims: { role: 'anon' } };
    try {
      caller = callerOf(request, key, tokens);
      const asked = await readRequest(request, query);
      // Only a single segment after "rpc/" names a procedure. Any other path counts as the name of
      // a table, so "rpc/a/b" ends in the 404 of schema.table.
      const procedure = /^rpc\/([^/]+)$/.exec(path)?.[1];
      // hasOwn keeps a name like "constructor" from finding what the object merely inherits.
      const limit = procedure && Object.hasOwn(ANONYMOUS_LIMITS, procedure) && ANONYMOUS_LIMITS[procedure];
      // Comes after readRequest, so a body that is refused takes nothing from the limit, and
      // before the transaction, so a sender over the limit doesn't start one.
      if (limit && !(await limits.takeFrom(limit, sender))) {
        throw new Refusal(429, '54000', 'Too much has been sent today');
      }
      // The await keeps errors within this `try`.
      return await database.as(caller, async (transaction) => {
        if (!procedure) return useTable(transaction, schema.table(path), asked);
        if (limit) {
          const who = named(sender.customer);
          // The `true` ends the setting with the transaction, so the next request doesn't inherit
          // it. It has to be set before the call, while the procedure can still read it.
          await transaction.query(`select set_config('request.sender', $1, true)`, [who]);
        }
        return callProcedure(transaction, schema, procedure, asked);
      });
    } catch (error) {
      const refusal = error instanceof TokenRefused ? tokenRefusal(error) : refusalOf(error, caller);
      // Neither a refused token nor an error of Postgres: whoever called the handler has to deal
      // with it.
      if (!refusal) throw error;
      const { status, code, message, details, hint } = refusal;
      return Response.json({ code, message, details, hint }, { status });
    }
  };
}

const tokenRefusal = ({ reason, message }: TokenRefused) =>
  new Refusal(401, reason === 'malformed' ? 'PGRST301' : 'PGRST303', message);

async function readRequest(request: Request, query: URLSearchParams): Promise<Asked> {
  // "return=representation, count=exact" becomes two entries, and prefers() compares whole
  // entries. Without the header no preference matches.
  const preferences = (request.headers.get('prefer') ?? '').split(/, */);
  const hasBody = request.method === 'POST' || request.method === 'PATCH';
  const text = hasBody ? await request.text() : '';
  return {
    method: request.method,
    query,
    body: text ? parse(text) : {},
    one: request.headers.get('accept')?.startsWith('application/vnd.pgrst.object+json') ?? false,
    prefers: (preference) => preferences.includes(preference),
  };
}

function parse(text: string): unknown {
  let body: unknown;
  try {
    body = JSON.parse(text);
  } catch {
    // refusalOf doesn't know a SyntaxError and would leave it as a fault of the server.
    throw new Refusal(400, 'PGRST102', 'Empty or invalid json');
  }
  if (isTooDeep(body)) throw new Refusal(400, '54001', `JSON may have ${MOST_LEVELS} levels at most`);
  // Looks at the body itself, which is a list when several rows are inserted, and at the values
  // directly in it, such as a procedure's list of ids. The fallback is for a body of `null`, on
  // which Object.values would throw.
  const lists = [body, ...Object.values(body ?? {})];
  if (lists.some((list) => Array.isArray(list) && list.length > MOST_ROWS)) {
    throw new Refusal(413, '54000', `A request may bring ${MOST_ROWS} rows at most`);
  }
  return body;
}

/**
 * Counts objects and lists alike, and stops at the limit instead of walking down further. The
 * outermost one is checked with 100 levels left and the hundredth with 1, so both pass; one more
 * inside it meets 0 and is too deep, even if it is empty.
 */
const isTooDeep = (value: unknown, levels = MOST_LEVELS): boolean =>
  value instanceof Object &&
  (levels === 0 || Object.values(value).some((part) => isTooDeep(part, levels - 1)));

async function useTable(transaction: Transaction, table: Table, asked: Asked): Promise<Response> {
  const { method, query, body, prefers } = asked;
  if (method === 'GET' || method === 'HEAD') return readTable(transaction, table, asked);
  if (method === 'PATCH') {
    // Built before the count, so whatever update() refuses costs no query, but run only after it.
    const statement = update(table, query, body);
    await checkExtent(transaction, table, asked);
    return change(transaction, table, statement, asked);
  }
  if (method === 'POST') {
    // Merging wins if both are preferred. With neither, the insert is a plain one, and a duplicate
    // ends in the 409 for code 23505.
    const merge = prefers('resolution=merge-duplicates') && 'merge';
    const ignore = prefers('resolution=ignore-duplicates') && 'ignore';
    return change(transaction, table, insert(table, query, body, merge || ignore || undefined), asked);
  }
  throw new Refusal(405, 'PGRST117', `Unsupported HTTP method: ${method}`);
}

/** Refuses a change of too many rows before it runs. */
async function checkExtent(transaction: Transaction, table: Table, { query, body }: Asked) {
  // A long list may be emptied at once: what is gone never changes again, so nobody can go on with that.
  if ((body as { deleted_at?: unknown }).deleted_at) return;
  // One row above the limit is enough to tell: a total of 10,000 passes, 10,001 is refused.
  const { text, parameters } = count(table, query, MOST_ROWS + 1);
  const { rows } = await transaction.query<{ total: number }>(text, parameters.values);
  if (rows[0]!.total > MOST_ROWS) {
    throw new Refusal(413, '54000', `A request may change ${MOST_ROWS} rows at most`);
  }
}

async function readTable(transaction: Transaction, table: Table, asked: Asked): Promise<Response> {
  const { method, query, one, prefers } = asked;
  const source = `public.${quote(table.name)}`;
  const rows = await fetchRows(transaction, read(source, table.columns, query, new Parameters()));
  let total: number | undefined;
  // The rows are just one page, so the total of all matching rows takes a second query, and only
  // on request.
  if (prefers('count=exact')) {
    const { text, parameters } = count(table, query);
    total = (await transaction.query<{ total: number }>(text, parameters.values)).rows[0]!.total;
  }
  const first = Number(query.get('offset') ?? 0);
  // Both ends are included: two rows from offset 1 of 1,100 give "1-2/1100". No rows give "*", as
  // "1-0" would be no range.
  const range = rows.length ? `${first}-${first + rows.length - 1}` : '*';
  // HEAD still fetches the rows, since the range needs their number, but it never gets to the
  // refusal in bodyOf.
  return json(method === 'HEAD' ? null : bodyOf(rows, one), 200, {
    'content-range': `${range}/${total ?? '*'}`,
  });
}

async function change(
  transaction: Transaction,
  table: Table,
  { text, parameters }: Statement,
  { method, query, one, prefers }: Asked,
): Promise<Response> {
  // Without the rows in the answer there is nothing to unwrap, so `one` has no effect here, and
  // the count comes from the database.
  if (!prefers('return=representation')) {
    const { affectedRows } = await transaction.query(text, parameters.values);
    const headers = { 'content-range': `*/${prefers('count=exact') ? affectedRows : '*'}` };
    return new Response(null, { status: method === 'POST' ? 201 : 204, headers });
  }
  const returning = { text: `${text} returning ${selection(query, table.columns)}`, parameters };
  const rows = await fetchRows(transaction, returning);
  const headers = { 'content-range': `*/${prefers('count=exact') ? rows.length : '*'}` };
  return json(bodyOf(rows, one), method === 'POST' ? 201 : 200, headers);
}

async function callProcedure(
  transaction: Transaction,
  schema: Schema,
  name: string,
  asked: Asked,
): Promise<Response> {
  if (asked.method !== 'POST') throw new Refusal(405, 'PGRST117', `Unsupported HTTP method: ${asked.method}`);
  const [{ answers, columns }, statement] = call(schema, name, asked.query, asked.body);
  // Rows with columns become objects. A result without columns is in "value", and aggregating that
  // gives the bare values: a count of 2 comes as [2], not as [{"value":2}].
  const rows = await fetchRows(transaction, statement, columns.size ? 'answer' : 'answer.value');
  if (answers === 'nothing') return new Response(null, { status: 204 });
  // A single value or row loses its list even if the client didn't ask for that; sets stay lists.
  return json(bodyOf(rows, asked.one || answers === 'value' || answers === 'row'), 200);
}

/**
 * Lets Postgres write the JSON, so numbers and times keep its notation. The statement goes into a
 * `with`, where a change with `returning` works like a select. json_agg gives null for no rows,
 * hence the "[]".
 */
async function fetchRows(
  transaction: Transaction,
  { text, parameters }: Statement,
  each: 'answer' | 'answer.value' = 'answer',
): Promise<Rows> {
  const { rows } = await transaction.query<Rows>(
    `with answer as (${text}) select coalesce(json_agg(${each}), '[]')::text as text, count(*)::int as length from answer`,
    parameters.values,
  );
  return rows[0]!;
}

function bodyOf({ text, length }: Rows, one: boolean): string {
  if (!one) return text;
  // Takes off the brackets of the list: [{"price":1}] becomes {"price":1}, and [2] becomes 2.
  if (length === 1) return text.slice(1, -1);
  throw new Refusal(
    406,
    'PGRST116',
    'Cannot coerce the result to a single JSON object',
    `The result contains ${length} rows`,
  );
}

/**
 * The content type comes last, so the given headers can't replace it.
 */
const json = (body: string | null, status: number, headers: Record<string, string> = {}) =>
  new Response(body, { status, headers: { ...headers, 'content-type': 'application/json; charset=utf-8' } });
