import { ensureItems, peekItem } from '@app/lib/catalog/itemCache';
import { notify } from '@app/lib/notices';
import { requireFullSync } from '@app/lib/userData/writes';
import type { WriteEntry } from '../pending';

const MOST_NAMES = 3;

/** Names the cards, lists and watchlists whose last change may be lost, and has the next sync read all anew. */
export function reportOvertaken(entries: readonly WriteEntry[]): void {
  if (entries.length === 0) return;
  requireFullSync();
  void namesOf(entries).then((names) => {
    const shown = names.length > MOST_NAMES ? [...names.slice(0, MOST_NAMES), '…'] : names;
    const message =
      names.length > 0
        ? { messageKey: 'toasts:collection.changesUnsure', params: { names: shown.join(', ') } }
        : { messageKey: 'toasts:collection.lastChangeUnsure' };
    notify(message, 'info', { long: true });
  });
}

async function namesOf(entries: readonly WriteEntry[]): Promise<string[]> {
  const values = entries.flatMap((entry) => ('hold' in entry ? [] : [entry.after ?? entry.before])) as {
    itemId?: string;
    name?: string;
  }[];
  const itemIds = values.flatMap((value) => value?.itemId ?? []);
  try {
    await ensureItems(itemIds);
  } catch {
    // Without a catalogue the cards stay nameless, and the notice still has to come.
  }
  const names = values.map((value) => (value?.itemId ? peekItem(value.itemId)?.name : value?.name));
  return [...new Set(names.filter((name) => name !== undefined))];
}
