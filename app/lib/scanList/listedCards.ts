/** Keeps the cards of all rows in memory, so that every row has its name and value at once. */
import { ensureItems, pin, subscribeItemCache } from '@app/lib/catalog/itemCache';
import { getCatalogStatus, subscribeCatalogStatus } from '@app/lib/catalog/status';
import { recordErrorOnce } from '@app/utils/logs';
import { whenIdleOnce } from '@app/utils/whenIdleOnce';

const WITHIN_MS = 500;

interface Listeners {
  /** All cards are there, perhaps from another catalogue. */
  onLoaded: () => void;
  /** Some card has come, gone or changed its price. */
  onChanged: () => void;
}

/** Returns a function that tells which cards are listed now. */
export function keepListedCards({ onLoaded, onChanged }: Listeners) {
  let cards: ReadonlySet<string> = new Set();
  const load = whenIdleOnce(
    () =>
      void ensureItems([...cards])
        .then(onLoaded)
        .catch(recordErrorOnce),
    WITHIN_MS,
  );
  subscribeItemCache(whenIdleOnce(onChanged, WITHIN_MS).ask);
  let catalog = getCatalogStatus().catalogVersion;
  subscribeCatalogStatus(() => {
    const { catalogVersion } = getCatalogStatus();
    if (catalogVersion === catalog) return;
    catalog = catalogVersion;
    load.ask();
  });

  return (cardIds: readonly string[]) => {
    const listed = new Set(cardIds);
    if (listed.size === cards.size && cardIds.every((id) => cards.has(id))) return;
    cards = listed;
    pin('scanList', [...cards]);
    load.ask();
  };
}
