/** Maps the older generation's ids to today's cards and printings, where the ids don't say so themselves. */
import type { CardLanguage } from '@app/lib/catalog/languages';
import { isSafeId } from '@app/lib/catalog/regions';
import { isFilledText, isObject } from '@app/utils/validation';
import CARD_MAP from './cardMap.json';

interface V3Target {
  itemId: number;
  variant: string;
  language?: CardLanguage;
}

interface Entry {
  itemId: number;
  /** The printing to use when none was named, or one that isn't listed. */
  variant: string;
  /** Some printings are items of their own. */
  printings: Readonly<Record<string, string | readonly [itemId: number, variant: string]>>;
}

const LANGUAGES: Readonly<Record<string, CardLanguage>> = { mcd13: 'fr' };

function isPrintings(value: unknown): value is Entry['printings'] {
  if (!isObject(value)) return false;
  return Object.values(value).every(
    (target) =>
      isFilledText(target) || (Array.isArray(target) && isSafeId(target[0]) && isFilledText(target[1])),
  );
}

export function parseCardMap(value: unknown): Map<string, Entry> {
  const { format, cards } = (value ?? {}) as { format?: unknown; cards?: unknown };
  if (format !== 2 || !Array.isArray(cards)) throw new Error('v3-card-map: unsupported format');
  const map = new Map<string, Entry>();
  for (const card of cards as unknown[]) {
    if (!Array.isArray(card)) continue;
    const [id, itemId, variant, printings = {}] = card as unknown[];
    if (isFilledText(id) && isSafeId(itemId) && isFilledText(variant) && isPrintings(printings))
      map.set(id, { itemId, variant, printings });
  }
  return map;
}

/** Null for an id that the map lacks. */
export type V3Resolver = (olderId: string, olderCode: string) => V3Target | null;

export function createV3Resolver(value: unknown = CARD_MAP): V3Resolver {
  const map = parseCardMap(value);
  return (olderId, olderCode) => {
    const entry = map.get(olderId);
    if (!entry) return null;
    const language = LANGUAGES[olderId.slice(0, Math.max(0, olderId.lastIndexOf('-')))];
    const isListed = olderCode !== 'no' && Object.hasOwn(entry.printings, olderCode);
    const target = isListed ? entry.printings[olderCode]! : entry.variant;
    const [itemId, variant] = typeof target === 'string' ? [entry.itemId, target] : target;
    return { itemId, variant, ...(language && { language }) };
  };
}
