/** Which cards the user owns, over all lists: so many screens mark owned cards that it is kept ready in memory. */
import type { ResidentDatabase } from '@platform/sqlite';
import { inSteps } from '@app/utils/inSteps';
import { countCopies } from '../countCopies';
import { PatchedMap } from '../patchedMap';
import type { VariantCounts } from '../records';

export interface OwnedEntry {
  total: number;
  variants: VariantCounts;
}

export type OwnedMap = ReadonlyMap<string, OwnedEntry>;

export interface OwnedChange {
  changed: boolean;
  /** An item came to be owned, or no longer is. */
  membership: boolean;
}

let owned = PatchedMap.of<OwnedEntry>([]);

/** What is left to do until the map is complete. */
let steps: (() => void)[] = [];

function* stepsLeft(): Generator<() => void> {
  while (steps.length) yield steps.shift()!;
}

/** The same map for as long as nothing in it changes. */
export function getOwnedMap(): OwnedMap {
  for (const take of stepsLeft()) take();
  return owned;
}

export const getOwned = (itemId: string): OwnedEntry | undefined => getOwnedMap().get(itemId);

/** So many rows are counted in some milliseconds. */
const ROWS_A_STEP = 10_000;

/** The copies are counted when somebody first asks or writes, unless `countOwned` has done so before. */
export function buildOwned(database: ResidentDatabase): void {
  const counts = new Map<string, VariantCounts>();
  const { last } = database.first<{ last: number | null }>(
    'SELECT MAX(local_id) AS last FROM collection_items',
  )!;
  steps = [];
  for (let from = 0; from < (last ?? 0); from += ROWS_A_STEP)
    steps.push(() =>
      countCopies(database, 'local_id > ? AND local_id <= ?', [from, from + ROWS_A_STEP], counts),
    );
  steps.push(() => (owned = PatchedMap.of(entriesOf(counts))));
}

/** Counts the copies of a large collection without holding the page up. */
export async function countOwned(): Promise<void> {
  for await (const step of inSteps(stepsLeft())) for (const take of step) take();
}

/** Updates the map after a write that touched these items. */
export function patchOwned(database: ResidentDatabase, itemIds: Iterable<string>): OwnedChange {
  const ids = [...itemIds];
  if (!ids.length) return { changed: false, membership: false };
  const fresh = new Map(
    entriesOf(
      countCopies(database, 'item_id IN (SELECT value FROM json_each(?))', [JSON.stringify(ids.map(Number))]),
    ),
  );
  const differing = ids.filter((id) => !sameOwned(owned.get(id), fresh.get(id)));
  const membership = differing.some((id) => owned.has(id) !== fresh.has(id));
  owned = owned.patched(differing.map((id) => [id, fresh.get(id)]));
  return { changed: differing.length > 0, membership };
}

function* entriesOf(counts: ReadonlyMap<string, VariantCounts>): Generator<[string, OwnedEntry]> {
  for (const [itemId, variants] of counts) {
    let total = 0;
    for (const variant in variants) total += variants[variant]!;
    yield [itemId, { total, variants }];
  }
}

function sameOwned(a: OwnedEntry | undefined, b: OwnedEntry | undefined): boolean {
  if (!a || !b) return a === b;
  const codes = Object.keys(a.variants);
  return (
    a.total === b.total &&
    codes.length === Object.keys(b.variants).length &&
    codes.every((code) => a.variants[code] === b.variants[code])
  );
}
