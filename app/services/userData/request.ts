import type { Client } from '@app/lib/supabase';
import { fail, UserDataError, type AnsweredError } from './errors';

export type { Client };

interface Answer {
  data: unknown;
  error: AnsweredError | null;
  status: number;
}

/** The answer's data with its status, or the failure that it tells of. */
export async function ask(
  request: PromiseLike<Answer>,
  refuse: typeof fail = fail,
): Promise<{ data: unknown; status: number }> {
  const { data, error, status } = await request;
  if (error) refuse(error, status);
  return { data, status };
}

/** Asks for a long list in parts, one after the other. */
export async function inParts<Item, Row>(
  items: readonly Item[],
  most: number,
  askFor: (part: readonly Item[]) => Promise<Row[]>,
): Promise<Row[]> {
  const parts: Row[][] = [];
  for (let start = 0; start < items.length; start += most)
    parts.push(await askFor(items.slice(start, start + most)));
  return parts.flat();
}

/** The time for `deleted_at`. The device's clock will do, since the backend only looks at whether there is one. */
export const now = (): string => new Date().toISOString();

export const rowGone = (message: string, status: number): UserDataError =>
  new UserDataError(message, 'not_found', 'ROW_GONE', status);
