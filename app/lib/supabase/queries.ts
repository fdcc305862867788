/**
 * The backend's client as the app uses it: only names that the backend has pass the type check. The library's own types
 * accept any in most places. Answers are unknown until a schema has checked them.
 */
import type { PostgrestError, SupabaseClient } from '@supabase/supabase-js';
import type { Database } from './database';

type Tables = Database['tables'];
type Procedures = Database['procedures'];
type Table = keyof Tables;
export type Procedure = keyof Procedures;

/** Null is a value for each of them. */
type Parameters<Name extends Procedure> = {
  [Parameter in keyof Procedures[Name]]: Procedures[Name][Parameter] | null;
};
/** What a procedure is called with. */
export type Given<Name extends Procedure> =
  Partial<Parameters<Name>> extends Parameters<Name>
    ? [parameters?: Parameters<Name>]
    : [parameters: Parameters<Name>];

declare const TABLE: unique symbol;
/** Columns to read, as a query names them. */
export type Columns<From extends Table> = string & { readonly [TABLE]: From };

export const columns = <From extends Table>(...names: readonly Tables[From][]): Columns<From> =>
  names.join(', ') as Columns<From>;

interface Answer<Data> {
  data: Data;
  error: PostgrestError | null;
  count: number | null;
  status: number;
}

interface Query<From extends Table, Data = unknown[] | null> extends PromiseLike<Answer<Data>> {
  select(columns: Columns<From> | Tables[From]): this;
  eq(column: Tables[From], value: unknown): this;
  gt(column: Tables[From], value: unknown): this;
  gte(column: Tables[From], value: unknown): this;
  in(column: Tables[From], values: readonly unknown[]): this;
  is(column: Tables[From], value: null): this;
  or(filters: string): this;
  order(column: Tables[From]): this;
  limit(count: number): this;
  single(): PromiseLike<Answer<unknown>>;
  maybeSingle(): PromiseLike<Answer<unknown>>;
}

type Row<From extends Table> = { readonly [Column in Tables[From]]?: unknown };

export interface Client extends Pick<SupabaseClient, 'auth' | 'functions' | 'storage'> {
  from<From extends Table>(
    table: From,
  ): {
    select(columns: Columns<From> | Tables[From], options?: { count: 'exact'; head: true }): Query<From>;
    insert(rows: Row<From> | Row<From>[]): Query<From>;
    update(change: Row<From>): Query<From>;
  };
  rpc<Name extends Procedure>(procedure: Name, ...parameters: Given<Name>): Query<Table, unknown>;
}

/** The library's client with these types, which it can't be compared with: its own never end. */
export const typed = (client: SupabaseClient): Client => client as unknown as Client;
