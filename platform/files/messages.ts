/** The messages between the page and the worker that downloads files. */

export interface Order {
  address: string;
  path: string;
  headers: Record<string, string>;
}

export interface Downloaded {
  status: number;
  /** Header names are in lower case. */
  headers: Record<string, string>;
}

export type Report = { received: number; total: number | null } | Downloaded | { error: unknown };
