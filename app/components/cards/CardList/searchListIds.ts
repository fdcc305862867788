import type { ListKeys } from '@app/lib/cardFilter';

/** The ids whose card has every word of the query in its name, or as its number. */
export function searchListIds(ids: readonly string[], keys: ListKeys, query: string): readonly string[] {
  const words = query.split(/\s+/).filter(Boolean);
  return ids.filter((id) => {
    const key = keys.get(id);
    if (!key) return false;
    const name = key.name.toLowerCase();
    const number = key.number?.toLowerCase() ?? '';
    const isNumber = (word: string) =>
      word === number || (/^[0-9]+$/.test(word) && word === number.replace(/[^0-9]/g, ''));
    return words.every((word) => name.includes(word) || isNumber(word));
  });
}
