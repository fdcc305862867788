/**
 * Keeps the hash store filled with the cards that the scanner may recognise: those of the user's region, less what the
 * filter leaves out. It is written anew only when that has changed, and never holds another region's cards.
 */
import { whenIdle } from '@platform/idle';
import { hashStore, type HashEntry } from '@platform/vision';
import { getScannableIds, listSetsByCategory } from '@app/lib/catalog/queries';
import { regionCategory, type CategoryId } from '@app/lib/catalog/regions';
import { getHashLabel, loadCategoryHashes } from '@app/lib/catalog/scanner';
import { resolveScannerFilter, scannableSetKey } from '@app/lib/catalog/scanner/scannerFilter';
import { getCatalogStatus, isCategoryReady, subscribeCatalogStatus } from '@app/lib/catalog/status';
import { notify } from '@app/lib/notices';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { store } from '@app/store/handle';
import type { LiveValue } from '@app/utils/liveValue';
import { recordErrorOnce } from '@app/utils/logs';

const NOTICES = {
  downloading: ['screens:scanner.downloadingDatabase', 'info'],
  missing: ['screens:scanner.databaseMissing', 'error'],
  empty: ['screens:scanner.databaseEmpty', 'info'],
  error: ['screens:scanner.errorLoadingDatabase', 'error'],
} as const;

type Notice = keyof typeof NOTICES;

/** Frames that are being matched finish first. */
const BEFORE_WRITING_MS = 50;

/** Everything that decides which cards can be recognised: a change of it may need the store to be written anew. */
interface Wish {
  readonly category: CategoryId;
  readonly isReady: boolean;
  readonly filterSet: string;
  readonly includePromos: boolean;
  readonly hashVersion: number;
  readonly catalogVersion: number;
}

/** The contents of the hash store, which outlives the camera screen. */
interface Content {
  readonly category: CategoryId;
  /** Equal when category, filter and hash file are. */
  readonly signature: string;
  readonly allowed: string;
  readonly catalogVersion: number;
  readonly size: number;
}

let content: Content | undefined;
/** Serialises all writes to the hash store. */
let queue: Promise<unknown> = Promise.resolve();

const readWish = (): Wish => {
  const { filterSet, includePromos } = getScannerSettings();
  const category = regionCategory(store.getState().listReducer.region);
  const { hashVersion, catalogVersion } = getCatalogStatus();
  return {
    category,
    isReady: isCategoryReady(category),
    filterSet,
    includePromos,
    hashVersion: hashVersion[category],
    catalogVersion: catalogVersion[category],
  };
};

const isSame = (a: Wish, b: Wish) => (Object.keys(a) as (keyof Wish)[]).every((key) => a[key] === b[key]);

export function createHashDatabase(isRebuilding: LiveValue<boolean>) {
  let wish: Wish | undefined;
  let notice: { category: CategoryId; kind: Notice; isShown: boolean } | undefined;
  let canShow = false;
  /** The category has no hash file, so what to say of it depends on whether one is on its way. */
  let isMissing = false;
  let cancel = () => {};

  function setNotice(category: CategoryId, kind?: Notice) {
    if (kind === undefined) notice = undefined;
    else if (notice?.category !== category || notice.kind !== kind)
      notice = { category, kind, isShown: false };
    showNotice();
  }

  function showNotice() {
    if (!notice || notice.isShown || !canShow) return;
    const [messageKey, level] = NOTICES[notice.kind];
    notice.isShown = true;
    notify({ messageKey }, level);
  }

  const isDownloading = (category: CategoryId) => getCatalogStatus().hash[category].status === 'downloading';
  const missingNotice = (category: CategoryId) => (isDownloading(category) ? 'downloading' : 'missing');

  async function write(entries: readonly HashEntry[], next?: Omit<Content, 'size'>) {
    isRebuilding.set(true);
    try {
      await new Promise((resolve) => setTimeout(resolve, BEFORE_WRITING_MS));
      // Whatever becomes of it, the old content is no longer there to rely on.
      content = undefined;
      const size = await hashStore.replaceEntries(entries);
      if (next) content = { ...next, size };
    } finally {
      isRebuilding.set(false);
    }
  }

  async function fill(own: Wish) {
    const isCurrent = () => wish === own;
    if (!isCurrent()) return;
    const { category, catalogVersion } = own;
    try {
      if (content && content.category !== category) await write([]);
      if (!isCurrent()) return;
      if (!own.isReady) return setNotice(category, 'downloading');

      const sets = await listSetsByCategory(category);
      if (!isCurrent()) return;
      const filter = resolveScannerFilter(own.filterSet, own.includePromos, sets, category);
      const signature = JSON.stringify([category, filter, getHashLabel(category)]);
      const isUnchanged = () => content?.signature === signature && content.catalogVersion === catalogVersion;
      if (!isUnchanged()) {
        const ids = await getScannableIds(filter);
        if (!isCurrent()) return;
        const allowed = scannableSetKey(ids);
        if (content?.signature === signature && content.allowed === allowed) {
          content = { ...content, catalogVersion };
        } else {
          const loaded = await loadCategoryHashes(category);
          if (!isCurrent()) return;
          isMissing = loaded.kind === 'missing';
          if (loaded.kind === 'missing') return setNotice(category, missingNotice(category));
          if (loaded.kind === 'params') return setNotice(category, 'missing');
          if (loaded.kind === 'error') throw loaded.error;
          const entries = loaded.cards
            .map((card) => ({ ...card, id: String(card.id) }))
            .filter(({ id }) => ids.has(id));
          await write(entries, { category, signature, allowed, catalogVersion });
          if (!isCurrent()) return;
        }
      }
      isMissing = false;
      setNotice(category, content?.size === 0 ? 'empty' : undefined);
    } catch (error) {
      recordErrorOnce(error);
      if (isCurrent()) setNotice(category, 'error');
    }
  }

  function follow() {
    const next = readWish();
    if (isMissing && wish) setNotice(wish.category, missingNotice(wish.category));
    if (wish && isSame(wish, next)) return;
    if (next.category !== wish?.category) {
      notice = undefined;
      isMissing = false;
    }
    wish = next;
    cancel();
    const begin = () => void (queue = queue.then(() => fill(next)));
    // No card of the old region may be found any more.
    if (content && content.category !== next.category) begin();
    else cancel = whenIdle(begin, 500);
  }

  return {
    /** Returns a function that ends it; the store keeps what it has. */
    run(): () => void {
      const stops = [subscribeCatalogStatus(follow), store.subscribe(follow)];
      follow();
      return () => {
        cancel();
        wish = undefined;
        for (const stop of stops) stop();
      };
    },
    /** Notices wait until the scanner is in front of the user. */
    allowNotices(allowed: boolean) {
      canShow = allowed;
      showNotice();
    },
  };
}
