/** The messages between the page and the worker that owns the files, and how errors cross between them. */
import { StorageBusyError, StorageFullError, StorageLostError, StorageRefusedError } from '@platform/storage';
import { SqliteError } from './errors';
import type { Parameters, Row } from './statements';

/** A database by its name, or one that was downloaded, by its address among `platform/files`. */
export type Place = string | { file: string };

/** Whether a statement belongs to the connection's open transaction. */
type Inside = boolean;

export interface Calls {
  open(place: Place, readOnly: boolean): number;
  close(connection: number): void;
  remove(name: string): void;
  attach(connection: number, place: Place, as: string): void;
  detach(connection: number, as: string): void;

  begin(connection: number): void;
  commit(connection: number): void;
  rollback(connection: number): void;
  script(connection: number, inside: Inside, sql: string): void;
  run(connection: number, inside: Inside, sql: string, parameters?: Parameters): number;
  runMany(connection: number, inside: Inside, sql: string, rows: readonly Parameters[]): void;
  first(connection: number, inside: Inside, sql: string, parameters?: Parameters): Row | undefined;
  all(connection: number, inside: Inside, sql: string, parameters?: Parameters): Row[];

  /** Fails when the browser has taken the files away. */
  check(): void;

  /** The durable copy of a resident database, as bytes; none when there is no such file yet. */
  load(name: string): Uint8Array<ArrayBuffer>;
  /** Fails when the durable copy is damaged, wherever that is. */
  verify(name: string): void;
  /** Takes over commits in order, the first of them with this number; false when the copy needs the whole image. */
  savePatches(name: string, first: number, patches: readonly Uint8Array[]): boolean;
  /** Puts the image in the place of the durable copy, all at once. */
  saveImage(name: string, image: Uint8Array): void;
}

export interface Question {
  id: number;
  call: keyof Calls;
  details: unknown[];
}

export interface Answer {
  id: number;
  result?: unknown;
  failure?: Failure;
}

interface Failure {
  name: string;
  message: string;
  code?: number;
}

export const pack = (error: unknown): Failure => ({
  name: error instanceof Error ? error.name : 'Error',
  message: error instanceof Error ? error.message : String(error),
  code: error instanceof SqliteError ? error.code : undefined,
});

export function unpack({ name, message, code }: Failure): Error {
  if (code !== undefined) return new SqliteError(message, code);
  const known = STORAGE_ERRORS.map((Kind) => new Kind(message));
  return known.find((error) => error.name === name) ?? new Error(message);
}

const STORAGE_ERRORS = [StorageBusyError, StorageFullError, StorageLostError, StorageRefusedError];
