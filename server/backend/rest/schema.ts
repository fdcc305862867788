// The tables and functions of the schema "public", with their columns and arguments. Names from a request are looked up
// here before they get into a statement, which prevents SQL injection.
import type { Database } from '../database.ts';
import { Refusal } from './refusal.ts';

/** Column names with their types. */
export type Columns = ReadonlyMap<string, string>;

export interface Table {
  name: string;
  columns: Columns;
  key: string[];
}

export interface Procedure {
  name: string;
  /** Argument names with their types. */
  takes: ReadonlyMap<string, string>;
  /** How many arguments, counted from the last one, have a default. */
  optional: number;
  answers: 'nothing' | 'value' | 'row' | 'values' | 'rows';
  /** The columns of the returned rows. */
  columns: Columns;
}

export interface Schema {
  tables: readonly Table[];
  procedures: readonly Procedure[];
  table(name: string): Table;
  /** Finds the procedure of that name with exactly these arguments; throws a Refusal if there is none. */
  procedure(name: string, given: string[]): Procedure;
}

type Pairs = [name: string, type: string][];

export async function readSchema(database: Database): Promise<Schema> {
  const found = await database.transaction(async (transaction) => ({
    tables: (await transaction.query<{ name: string; columns: Pairs; key: string[] }>(TABLES)).rows,
    procedures: (
      await transaction.query<Omit<Procedure, 'takes' | 'columns'> & { takes: Pairs; columns: Pairs }>(
        PROCEDURES,
      )
    ).rows,
  }));
  const tables = found.tables.map((table) => ({ ...table, columns: new Map(table.columns) }));
  const tableOf = new Map(tables.map((table) => [table.name, table]));
  const procedures = found.procedures.map((procedure) => ({
    ...procedure,
    takes: new Map(procedure.takes),
    columns: new Map(procedure.columns),
  }));
  return {
    tables,
    procedures,
    table(name) {
      const table = tableOf.get(name);
      if (table) return table;
      throw new Refusal(404, 'PGRST205', `Could not find the table 'public.${name}' in the schema cache`);
    },
    procedure(name, given) {
      for (const procedure of procedures) {
        const fits =
          procedure.name === name &&
          given.every((argument) => procedure.takes.has(argument)) &&
          requiredArguments(procedure).every((argument) => given.includes(argument));
        if (fits) return procedure;
      }
      throw new Refusal(
        404,
        'PGRST202',
        `Could not find the function public.${name}(${given.join(', ')}) in the schema cache`,
      );
    },
  };
}

export const requiredArguments = ({ takes, optional }: Procedure): string[] =>
  [...takes.keys()].slice(0, takes.size - optional);

const COLUMNS = `
  select coalesce(json_agg(json_build_array(attname, format_type(atttypid, null)) order by attnum), '[]')
  from pg_attribute where attnum > 0 and not attisdropped and attrelid`;

const TABLES = `
  select relname as name, (${COLUMNS} = relation.oid) as columns,
    array(select attname::text from pg_index join pg_attribute on attrelid = indrelid and attnum = any(indkey)
          where indrelid = relation.oid and indisprimary) as key
  from pg_class relation
  where relnamespace = 'public'::regnamespace and relkind in ('r', 'p', 'v', 'm')`;

/** A function's result has columns if the function declares them, or if it returns rows of a table. */
const PROCEDURES = `
  select proname as name, pronargdefaults as optional, takes,
    case
      when prorettype = 'void'::regtype then 'nothing'
      when json_array_length(columns) > 0 then case when proretset then 'rows' else 'row' end
      else case when proretset then 'values' else 'value' end
    end as answers,
    columns
  from pg_proc join pg_type on pg_type.oid = prorettype,
    lateral (
      select coalesce(json_agg(json_build_array(argument, format_type(type, null)) order by position), '[]') as takes
      from unnest(proargnames[: pronargs], proargtypes::oid[]) with ordinality as _ (argument, type, position)
    ) as taken,
    lateral (
      select json_agg(json_build_array(argument, format_type(type, null)) order by position) as named
      from unnest(proargnames, proallargtypes, proargmodes) with ordinality as _ (argument, type, mode, position)
      where mode in ('o', 't')
    ) as answered,
    lateral (select coalesce(named, (${COLUMNS} = typrelid)) as columns) as told
  where pronamespace = 'public'::regnamespace and prokind = 'f' and prorettype <> 'trigger'::regtype`;
