/** Calls the backend's procedures about people, and checks their answers before anything in them is used. */
import { supabase } from '@app/lib/supabase';
import { fail, malformed, toSocialError } from './errors';

export type Fields = Readonly<Record<string, unknown>>;

export const isFields = (value: unknown): value is Fields => value instanceof Object && !Array.isArray(value);
export const isNumber = (value: unknown): value is number => Number.isFinite(value);
export const isText = (value: unknown): value is string => typeof value === 'string';
export const textOrNull = (value: unknown): string | null => (isText(value) ? value : null);
export const numberOrNull = (value: unknown): number | null => (isNumber(value) ? value : null);

/** The answer for what the viewer can't see. The backend doesn't say why. */
export type Unavailable = 'unavailable';

export const isUnavailable = (answer: unknown): boolean =>
  isFields(answer) && answer.status === 'unavailable';

export async function call(procedure: string, parameters?: Fields): Promise<unknown> {
  const client = await supabase();
  const { data, error, status } = await client.rpc(procedure, parameters).then(null, (thrown) => {
    throw toSocialError(thrown);
  });
  if (error) fail(error, status);
  return data;
}

/** The parameters of a page; without a limit the backend has one of its own. */
export const page = (limit: number | undefined): Fields => (limit === undefined ? {} : { p_limit: limit });

/** The list that the answer holds under that name, without the elements that lack what they are known by. */
export function listOf<Element>(
  procedure: string,
  answer: unknown,
  name: string,
  isElement: (element: Fields) => boolean,
): Element[] {
  const list = isFields(answer) ? answer[name] : undefined;
  if (!Array.isArray(list)) throw malformed(procedure);
  return list.filter((element) => isFields(element) && isElement(element)) as Element[];
}
