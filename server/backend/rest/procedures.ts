// Builds the SQL for calls of procedures, with named arguments.
import { Refusal } from './refusal.ts';
import type { Procedure, Schema } from './schema.ts';
import { Parameters, quote } from './statement.ts';
import { read, type Statement } from './tables.ts';

/** Returns the procedure and the statement that calls it. A result without columns comes in a column called "value". */
export function call(
  schema: Schema,
  name: string,
  query: URLSearchParams,
  given: unknown,
): [Procedure, Statement] {
  if (typeof given !== 'object' || given === null || Array.isArray(given)) {
    throw new Refusal(400, 'PGRST102', 'The body must be an object of arguments');
  }
  const names = Object.keys(given);
  const procedure = schema.procedure(name, names);
  const parameters = new Parameters();
  const called = (argument: string) => `${quote(argument)} => _.${quote(argument)}`;
  const call = `public.${quote(name)}(${names.map(called)})`;
  const types = names.map((argument) => `${quote(argument)} ${procedure.takes.get(argument)}`);
  const source = names.length
    ? `json_to_record(${parameters.add(JSON.stringify(given))}::json) as _ (${types}), ${call}`
    : call;
  if (!procedure.columns.size) {
    return [procedure, { text: `select answer as value from ${source} as answer`, parameters }];
  }
  // Names the columns explicitly, since Postgres would rename a single column to "answer".
  const columns = [...procedure.columns.keys()].map(quote);
  const rows = `(select answer.* from ${source} as answer (${columns})) as answer`;
  return [procedure, read(rows, procedure.columns, query, parameters)];
}
