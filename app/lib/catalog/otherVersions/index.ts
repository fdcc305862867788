/** The same card in other sets and languages. */
import { useSyncExternalStore } from 'react';
import { useQuery } from '@app/lib/query';
import { pickPrice } from '../categories';
import { useAnyValuesVersion } from '../hooks';
import { asCategory } from '../queries';
import { readAll } from '../queries/reading';
import { toItemId, type ItemId } from '../regions';
import {
  getPrintingHashVersion,
  isPrintingHashTableReady,
  subscribePrintingHashVersion,
} from './printingHashes';
import { matchPrintings, nameQueryVariants, type PrintingCandidate } from './printingMatch';

interface CandidateRow extends Omit<PrintingCandidate, 'value'> {
  tcgp: number | null;
  pc: number | null;
}

/**
 * The inner join leaves out cards without hashes, while the left joins keep those without a set or
 * a price. It ends within its WHERE clause, so that candidates can append a condition.
 */
const CANDIDATES = `
  SELECT i.id, i.category_id AS categoryId, v.tcgp_market AS tcgp, v.pc_market AS pc, i.set_id AS setId, i.name,
    i.artist, i.number, i.supertype, s.release_date AS releaseDate, h.hash64, h.hash256
  FROM items i JOIN printing_hashes h ON h.item_id = i.id
    LEFT JOIN sets s ON s.id = i.set_id LEFT JOIN values_summary v ON v.item_id = i.id
  WHERE i.product_type = 1 AND i.active = 1`;

async function candidates(condition: string, parameters: (string | number)[]): Promise<PrintingCandidate[]> {
  // The brackets matter: candidateQuery joins its parts with OR, which binds weaker than AND, so
  // without them inactive items would come through.
  const rows = await readAll<CandidateRow>(`${CANDIDATES} AND (${condition})`, parameters);
  return rows.map(({ tcgp, pc, ...row }) => ({
    ...row,
    categoryId: asCategory(row.categoryId),
    value: pickPrice(row.categoryId, tcgp, pc),
  }));
}

/** Finds candidates by whole names and by beginnings of names, which the index of names can answer. */
export function candidateQuery(name: string): { sql: string; params: string[] } {
  const isSame = 'i.name = ? COLLATE NOCASE';
  // These characters are wildcards in a LIKE pattern.
  if (/[%_\\]/.test(name)) return { sql: isSame, params: [name] };
  // For "Pikachu" this finds "Pikachu (Staff)" and "Pikachu - 58/102", but not "Pikachu Guard".
  return { sql: `${isSame} OR i.name LIKE ? OR i.name LIKE ?`, params: [name, `${name} (%`, `${name} - %`] };
}

export async function findOtherVersions(itemId: ItemId): Promise<string[]> {
  if (!isPrintingHashTableReady()) return [];
  // The card itself has to pass the same conditions, so one that is inactive or has no hashes gets
  // an empty list.
  const [base] = await candidates('i.id = ?', [itemId]);
  if (!base) return [];
  // Keyed by id, since several spellings of a name can find the same card.
  const found = new Map<ItemId, PrintingCandidate>();
  for (const name of nameQueryVariants(base.name)) {
    const { sql, params } = candidateQuery(name);
    for (const row of await candidates(sql, params)) if (!found.has(row.id)) found.set(row.id, row);
  }
  // The search by name also finds the card itself, which matchPrintings drops before it compares
  // pictures.
  return matchPrintings(base, [...found.values()]).map(String);
}

/**
 * One shared array, so the empty result stays the same object from one render to the next.
 */
const NONE: readonly string[] = [];

/** The most valuable first. Found anew when cards, prices or pictures have changed. */
export function useOtherVersions(cardId: unknown): { ids: readonly string[]; loading: boolean } {
  const itemId = toItemId(cardId);
  const values = useAnyValuesVersion();
  const hashes = useSyncExternalStore(subscribePrintingHashVersion, getPrintingHashVersion);
  const { data: ids, loading } = useQuery<readonly string[]>(
    async () => (itemId === null ? NONE : findOtherVersions(itemId)),
    NONE,
    [itemId],
    [itemId, values, hashes],
  );
  return { ids, loading };
}
