/** How the catalogue's columns are read, whatever stands in them. */
import { normalizeLanguageList, type CardLanguage } from '../languages';
import { isCategoryId, toItemId, type ItemId, type CategoryId } from '../regions';

/** The list in a JSON text; null when it holds none. */
export function parseJsonArray(text: string | null): unknown[] | null {
  if (text === null) return null;
  try {
    const value: unknown = JSON.parse(text);
    return Array.isArray(value) ? value : null;
  } catch {
    return null;
  }
}

export const strings = (text: string | null): string[] => (parseJsonArray(text) ?? []).map(String);

/** Gives one object for all rows with the same text: thousands of items share a few hundred of them. */
function shared<Value>(read: (text: string | null) => Value): (text: string | null) => Value {
  const known = new Map<string | null, Value>();
  return (text) => {
    if (!known.has(text)) known.set(text, read(text));
    return known.get(text)!;
  };
}

export const sharedStrings = shared<readonly string[]>(strings);

export const languagesOf = shared<readonly CardLanguage[] | null>((text) =>
  normalizeLanguageList(parseJsonArray(text)),
);

/** Whatever is no category of ours is read as English cards. */
export const asCategory = (value: unknown): CategoryId => (isCategoryId(value) ? value : 3);

export const finite = (value: unknown): number | null => (Number.isFinite(value) ? (value as number) : null);

/** The valid ids, each once, also as the one parameter with which they go into a statement. */
export function idsParam(values: Iterable<unknown>): { ids: ItemId[]; json: string } {
  const ids = [...new Set(Array.from(values, toItemId))].filter((id) => id !== null);
  return { ids, json: JSON.stringify(ids) };
}
