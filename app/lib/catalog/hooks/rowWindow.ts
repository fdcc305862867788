/** Full records for the part of a long list that is on screen, and for what was loaded near it. */
import { createSignal } from '@platform/signal';
import { recordErrorOnce } from '@app/utils/logs';
import { ensureItems, peekItem } from '../itemCache';
import type { CatalogItem } from '../queries';
import { toItemId } from '../regions';

const CHUNK = 100;
const KEPT_AROUND = 500;

export type RowId = string | number;
type Rows = ReadonlyMap<RowId, CatalogItem>;

const NO_IDS: readonly RowId[] = [];

export class RowWindow {
  #ids = NO_IDS;
  #positions: ReadonlyMap<RowId, number> = new Map();
  #requested = NO_IDS;
  #rows: Rows = new Map();
  readonly #changed = createSignal();

  /** By the ids as the list has them. */
  readonly rows = (): Rows => this.#rows;

  readonly subscribe = this.#changed.subscribe;

  /** Takes over the list's ids, and drops rows whose ids are no longer among them. */
  show(ids: readonly RowId[]): void {
    if (ids === this.#ids) return;
    this.#ids = ids;
    this.#positions = new Map(ids.map((id, position) => [id, position]));
    // The last request may already be meant for this list, since its rows are drawn before it is shown here.
    this.#requested = this.#requested.filter((id) => this.#positions.has(id));
    this.#merge(this.#requested);
  }

  /** Loads the records of these ids, and drops those far away from them. */
  readonly request = (ids: readonly RowId[]): void => {
    this.#requested = ids;
    this.#merge(ids);
    const missing = ids.filter((id) => toItemId(id) !== null && !peekItem(id));
    for (let start = 0; start < missing.length; start += CHUNK) {
      const chunk = missing.slice(start, start + CHUNK);
      ensureItems(chunk).then(() => this.#settle(chunk), recordErrorOnce);
    }
  };

  /**
   * After anything in the cache has changed: takes over new records, and asks again for those that went. These stay
   * meanwhile, or the whole screen would go blank whenever its category is replaced.
   */
  readonly refresh = (): void => {
    this.#replace(new Map(Array.from(this.#rows, ([id, old]) => [id, peekItem(id) ?? old])));
    this.request(this.#requested);
  };

  /** After these ids have been loaded: those that the cache still lacks are gone from the catalogue. */
  #settle(ids: readonly RowId[]): void {
    const gone = ids.filter((id) => this.#rows.has(id) && !peekItem(id));
    if (gone.length > 0) this.#replace(new Map([...this.#rows].filter(([id]) => !gone.includes(id))));
    this.#merge(ids);
  }

  /** Adds what the cache has of these ids, and drops what is too far from the ids requested last. */
  #merge(ids: readonly RowId[]): void {
    const wanted = this.#requested.map((id) => this.#positions.get(id)).filter((at) => at !== undefined);
    const first = wanted.length ? Math.min(...wanted) - KEPT_AROUND : 0;
    const last = wanted.length ? Math.max(...wanted) + KEPT_AROUND : Infinity;

    const rows = new Map<RowId, CatalogItem>();
    for (const [id, item] of this.#rows) {
      const position = this.#positions.get(id);
      if (position !== undefined && position >= first && position <= last) rows.set(id, item);
    }
    for (const id of ids) {
      const item = this.#positions.has(id) && peekItem(id);
      if (item) rows.set(id, item);
    }
    this.#replace(rows);
  }

  /** Keeps the old map when no row has changed, so that nothing renders anew. */
  #replace(rows: Rows): void {
    const isSame =
      rows.size === this.#rows.size && [...rows].every(([id, item]) => this.#rows.get(id) === item);
    if (isSame) return;
    this.#rows = rows;
    this.#changed.emit();
  }
}

/** The visible part of a list and `ahead` times as much after it. */
export function windowIds<Id extends RowId>(
  ids: readonly Id[],
  first: number,
  last: number,
  ahead = 2,
): readonly Id[] {
  if (first < 0 || last < first) return [];
  return ids.slice(first, last + 1 + (last - first + 1) * ahead);
}
