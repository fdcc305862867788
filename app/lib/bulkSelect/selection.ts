/** A selection of many cards. It lives outside React, so that a tap renders one cell and not a list of thousands. */
import { notify } from '@app/lib/notices';
import { liveValue, type LiveValue } from '@app/utils/liveValue';
import { bulkRarityBucket, type BulkKeys, type BulkRarityBucket } from './rarity';

const LIMIT = 1000;

export interface BulkSelection {
  readonly mode: Pick<LiveValue<boolean>, 'value' | 'watch'>;
  /** How many were selected when the last change was told. */
  readonly count: number;
  toggleSelectMode(): void;
  /** As a long press does: select mode begins with this card. */
  enterSelectModeWithCard(id: string): void;
  toggleCard(id: string): void;
  /** Takes them in order, until the selection is full. */
  selectAll(ids: readonly string[]): void;
  deselectAll(): void;
  selectByRarity(bucket: BulkRarityBucket, ids: readonly string[], keys: BulkKeys): void;
  deselectByRarity(bucket: BulkRarityBucket, ids: readonly string[], keys: BulkKeys): void;
  /** Leaves select mode, and with it the selection. */
  clearSelection(): void;
  isSelected(id: string): boolean;
  /** In the order in which they were selected. */
  getSelectedIds(): string[];
  isRarityFullySelected(bucket: BulkRarityBucket, ids: readonly string[], keys: BulkKeys): boolean;
  subscribeToSelection(listener: () => void): () => void;
  getSelectionVersion(): number;
}

export function createBulkSelection(): BulkSelection {
  const selected = new Set<string>();
  const mode = liveValue(false);
  const version = liveValue(0);
  let count = 0;

  function publish() {
    count = selected.size;
    version.set(version.value + 1);
  }

  const tellLimit = () =>
    notify({ messageKey: 'components.bulkSelectContext.bulkSelectLimit', params: { max: LIMIT } });

  /** Adds what still fits; tells the limit once when something doesn't. True when anything was added. */
  function add(ids: Iterable<string>): boolean {
    const before = selected.size;
    for (const id of ids) {
      if (selected.has(id)) continue;
      if (selected.size >= LIMIT) {
        tellLimit();
        break;
      }
      selected.add(id);
    }
    return selected.size > before;
  }

  function empty() {
    selected.clear();
    publish();
  }

  function setMode(on: boolean) {
    mode.set(on);
    if (!on && selected.size > 0) empty();
  }

  const inBucket = (bucket: BulkRarityBucket, ids: readonly string[], keys: BulkKeys) =>
    ids.filter((id) => bulkRarityBucket(keys.get(id)) === bucket);

  return {
    mode,
    get count() {
      return count;
    },
    toggleSelectMode: () => setMode(!mode.value),
    enterSelectModeWithCard(id) {
      setMode(true);
      if (add([id])) publish();
    },
    toggleCard(id) {
      if (selected.delete(id) || add([id])) publish();
    },
    selectAll(ids) {
      if (add(ids)) publish();
    },
    deselectAll: empty,
    selectByRarity(bucket, ids, keys) {
      add(inBucket(bucket, ids, keys));
      publish();
    },
    deselectByRarity(bucket, ids, keys) {
      for (const id of inBucket(bucket, ids, keys)) selected.delete(id);
      publish();
    },
    clearSelection: () => setMode(false),
    isSelected: (id) => selected.has(id),
    getSelectedIds: () => [...selected],
    isRarityFullySelected(bucket, ids, keys) {
      const wanted = inBucket(bucket, ids, keys);
      return wanted.length > 0 && wanted.every((id) => selected.has(id));
    },
    subscribeToSelection: version.watch,
    getSelectionVersion: () => version.value,
  };
}
