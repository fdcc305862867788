/** What the page and the worker that receives files say to each other. */

export interface Order {
  address: string;
  path: string;
  headers: Record<string, string>;
}

export interface Downloaded {
  status: number;
  /** By names in lower case. */
  headers: Record<string, string>;
}

export type Report = { received: number; total: number | null } | Downloaded | { error: unknown };
