/** Which cards the user owns, over all lists: so many screens mark owned cards that it is kept ready in memory. */
import type { ResidentDatabase } from '@platform/sqlite';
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

/** The same map for as long as nothing in it changes. */
export const getOwnedMap = (): OwnedMap => owned;

export const getOwned = (itemId: string): OwnedEntry | undefined => owned.get(itemId);

export function buildOwned(database: ResidentDatabase): void {
  owned = PatchedMap.of(readOwned(database));
}

/** Updates the map after a write that touched these items. */
export function patchOwned(database: ResidentDatabase, itemIds: Iterable<string>): OwnedChange {
  const ids = [...itemIds];
  if (!ids.length) return { changed: false, membership: false };
  const fresh = readOwned(database, ids);
  const differing = ids.filter((id) => !sameOwned(owned.get(id), fresh.get(id)));
  const membership = differing.some((id) => owned.has(id) !== fresh.has(id));
  owned = owned.patched(differing.map((id) => [id, fresh.get(id)]));
  return { changed: differing.length > 0, membership };
}

function readOwned(database: ResidentDatabase, itemIds?: readonly string[]): Map<string, OwnedEntry> {
  const counts = itemIds
    ? countCopies(database, 'item_id IN (SELECT value FROM json_each(?))', [
        JSON.stringify(itemIds.map(Number)),
      ])
    : countCopies(database, 'TRUE', []);
  const owned = new Map<string, OwnedEntry>();
  for (const [itemId, variants] of counts) {
    let total = 0;
    for (const variant in variants) total += variants[variant]!;
    owned.set(itemId, { total, variants });
  }
  return owned;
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
