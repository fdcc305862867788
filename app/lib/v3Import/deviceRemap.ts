/**
 * Rewrites, once, what the older generation left on the device: cards that were scanned or measured are named by today's
 * ids from then on. A printing that the map doesn't know waits in `v3Variant` until its card is at hand.
 */
import { whenIdle } from '@platform/idle';
import { keyValueStore } from '@platform/keyValue';
import { isFallbackId } from '@formats/v3PrintingCodes';
import { notify } from '@app/lib/notices';
import { afterOnboarding } from '@app/lib/onboarding/state';
import { SCAN_LIST_DATA_KEY, SCAN_LIST_IDS_KEY } from '@app/lib/scanList/scanRow';
import { recordErrorOnce } from '@app/utils/logs';
import { readStoredJson } from '@app/utils/storedJson';
import { anything, isFilledText, isObject, type Fields } from '@app/utils/validation';
import type { V3Resolver } from './cardMap';

const CENTERING_LIST_KEY = 'centering.list';
const DONE_KEY = 'v3.deviceRemapDone';
/**
 * Each list has a mark of its own. If a run ends between the two, the next one must not translate
 * the finished list again, since a new id could also be the older id of another card.
 */
const SCAN_DONE_KEY = 'v3.deviceRemap.scanDone';
const CENTERING_DONE_KEY = 'v3.deviceRemap.centeringDone';

type Store = Pick<ReturnType<typeof keyValueStore>, 'getText' | 'set'>;

const hasId = (value: unknown, field: string): value is Fields =>
  isObject(value) && isFilledText(value[field]);

/** Null for a card that today's catalogue no longer has. */
function remapCard(row: Fields, field: 'cardId' | 'id', resolve: V3Resolver): Fields | null {
  // The cast holds because both callers check the field with `hasId` first.
  const olderId = row[field] as string;
  const { variant, ...rest } = row;
  const hasPrinting = typeof variant === 'string';
  // A row without a printing is looked up as "no", which gives the card's default printing.
  const target = resolve(olderId, hasPrinting ? variant : 'no');
  // The id is written back as text. The printing is replaced only if the row had that field, and
  // the language only if the map names one.
  if (target)
    return {
      ...rest,
      [field]: String(target.itemId),
      ...('variant' in row && { variant: target.variant }),
      ...(target.language && { language: target.language }),
    };
  if (isFallbackId(olderId) && hasPrinting) return { ...rest, v3Variant: variant };
  // An unmapped id made of digits alone keeps its row as it is, printing included. Any other, such
  // as 'xy-7', gives null, and the caller decides what is lost.
  return /^\d+$/.test(olderId) ? row : null;
}

const read = (store: Store, key: string) => readStoredJson(key, anything, store);

/** Undefined when the list was rewritten before, or has no cards. */
function scansIn(store: Store) {
  const ids = read(store, SCAN_LIST_IDS_KEY);
  const rows = read(store, SCAN_LIST_DATA_KEY);
  if (store.getText(SCAN_DONE_KEY) === '1' || !Array.isArray(ids) || !isObject(rows)) return undefined;
  // One row with a card is enough to make the work worthwhile; rows without one are carried along.
  return Object.values(rows).some((row) => hasId(row, 'cardId'))
    ? { ids: ids as unknown[], rows }
    : undefined;
}

function measuresIn(store: Store): unknown[] | undefined {
  const list = read(store, CENTERING_LIST_KEY);
  if (store.getText(CENTERING_DONE_KEY) === '1' || !Array.isArray(list)) return undefined;
  return list.some((entry) => isObject(entry) && hasId(entry.match, 'id')) ? list : undefined;
}

/** Returns how many scanned cards were dropped, and how many measured ones lost their card. */
export async function runV3DeviceRemap(store: Store, loadResolver: () => Promise<V3Resolver>) {
  const counts = { dropped: 0, cleared: 0 };
  if (store.getText(DONE_KEY) === '1') return counts;
  // The map is loaded only when there is something to translate.
  if (scansIn(store) || measuresIn(store)) {
    const resolve = await loadResolver();
    // Both lists are read again, because they may have changed while the map was loading and
    // writing back the earlier copies would undo that. Nothing is awaited from here to the end.
    const scans = scansIn(store);
    const measures = measuresIn(store);
    if (scans) counts.dropped = remapScans(store, scans, resolve);
    if (measures) counts.cleared = remapMeasures(store, measures, resolve);
  }
  // Also set when there was nothing to do. If loading the map fails, this isn't reached and a
  // later start tries again.
  store.set(DONE_KEY, '1');
  return counts;
}

function remapScans(
  store: Store,
  { ids, rows }: NonNullable<ReturnType<typeof scansIn>>,
  resolve: V3Resolver,
): number {
  const kept = Object.entries(rows).flatMap(([key, row]) => {
    const changed = hasId(row, 'cardId') ? remapCard(row, 'cardId', resolve) : row;
    return changed === null ? [] : [[key, changed] as const];
  });
  // Only ids whose row was dropped leave the list; an id that never had a row stays. The ids may
  // be numbers while object keys are text, so they are compared as text.
  const keys = new Set(kept.map(([key]) => key));
  store.set(
    SCAN_LIST_IDS_KEY,
    JSON.stringify(ids.filter((id) => !(String(id) in rows) || keys.has(String(id)))),
  );
  store.set(SCAN_LIST_DATA_KEY, JSON.stringify(Object.fromEntries(kept)));
  // Comes after the data, so that a write that throws doesn't leave an unchanged list marked as
  // done.
  store.set(SCAN_DONE_KEY, '1');
  return Object.keys(rows).length - kept.length;
}

function remapMeasures(store: Store, measures: readonly unknown[], resolve: V3Resolver): number {
  let cleared = 0;
  const list = measures.map((entry) => {
    if (!isObject(entry) || !hasId(entry.match, 'id')) return entry;
    const match = remapCard(entry.match, 'id', resolve);
    if (match) return { ...entry, match };
    cleared++;
    // Only the match goes; the measures in the rest of the entry are kept.
    const { match: _, ...rest } = entry;
    return rest;
  });
  store.set(CENTERING_LIST_KEY, JSON.stringify(list));
  store.set(CENTERING_DONE_KEY, '1');
  return cleared;
}

let hasRun = false;

/** To be called before either list is read. */
export async function ensureV3DeviceRemap(): Promise<void> {
  if (hasRun) return;
  // Set before anything is awaited, so that a call in the meantime starts no second run. It stays
  // set after a failure, too, which leaves the next attempt to the next start of the app.
  hasRun = true;
  try {
    const { dropped, cleared } = await runV3DeviceRemap(keyValueStore(), async () =>
      (await import('./cardMap')).createV3Resolver(),
    );
    if (!dropped && !cleared) return;
    // There is one notice at most, and the one about measured cards wins when both kinds were
    // affected.
    const messageKey = `toasts:v3Import.${cleared ? 'remapCleared' : 'remapDropped'}`;
    whenIdle(() => afterOnboarding(() => notify({ messageKey }, 'info', { long: true })), 2000);
  } catch (error) {
    recordErrorOnce(error);
  }
}
