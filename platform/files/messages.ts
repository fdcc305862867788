/** The messages between the page and the worker that writes files. */
import type { Piece } from './replace';

/** Begins a job, whose further messages go through the port that comes with it. */
export type Order = DownloadOrder | WriteOrder;

export interface DownloadOrder {
  address: string;
  path: string;
  headers: Record<string, string>;
}

export interface Downloaded {
  status: number;
  /** Header names are in lower case. */
  headers: Record<string, string>;
}

export type Report = { received: number; total: number | null } | Downloaded | Failure;

/** For a page that can't write by itself. Each step is answered once it is done. */
export interface WriteOrder {
  write: string;
}

export type Step = { piece: Piece } | 'close' | 'abort';

export type Answer = 'done' | Failure;

interface Failure {
  error: unknown;
}
