/**
 * The view model of an item's cell. Cells compare what they are given by identity, so the same record always gives the very
 * same view, and a list that scrolls or loads renders only the cells for which something has changed.
 */
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem, CatalogListKey } from '@app/lib/catalog/queries';
import { isSealed } from '@app/lib/catalog/regions';

export interface CardRowView {
  readonly id: string;
  readonly name: string;
  readonly nameLocal: string | null;
  /** The number as printed on the card. Sealed products have none. */
  readonly number: string | null;
  readonly setName: string | null;
  readonly isSealed: boolean;
  readonly gridImage: string | null;
  readonly thumbImage: string | null;
  /** The whole item is known, not only what sorting needs. */
  readonly hydrated: boolean;
  /** The catalogue has no such item. */
  readonly missing: boolean;
}

const MOST_UNKNOWN = 5000;

const ofItems = new WeakMap<CatalogItem, CardRowView>();
const ofKeys = new WeakMap<CatalogListKey, CardRowView>();
const pending = new Map<string, CardRowView>();
const missing = new Map<string, CardRowView>();

/** Makes the view from as much of the item as is loaded so far. */
export function toRowView(
  id: string,
  item: CatalogItem | null | undefined,
  key: CatalogListKey | null | undefined,
  isMissing = false,
): CardRowView {
  if (item) return remembered(ofItems, item, () => fullView(id, item));
  if (key) return remembered(ofKeys, key, () => lightView(id, key));
  const views = isMissing ? missing : pending;
  if (!views.has(id) && views.size >= MOST_UNKNOWN) views.clear();
  return remembered(views, id, () => ({ ...NOTHING_KNOWN, id, missing: isMissing }));
}

interface Views<Key> {
  get(key: Key): CardRowView | undefined;
  set(key: Key, view: CardRowView): unknown;
}

function remembered<Key>(views: Views<Key>, key: Key, make: () => CardRowView): CardRowView {
  let view = views.get(key);
  if (!view) views.set(key, (view = make()));
  return view;
}

const NOTHING_KNOWN: Omit<CardRowView, 'id'> = {
  name: '—',
  nameLocal: null,
  number: null,
  setName: null,
  isSealed: false,
  gridImage: null,
  thumbImage: null,
  hydrated: false,
  missing: false,
};

function lightView(id: string, item: CatalogListKey): CardRowView {
  const { name, number } = item;
  return { ...NOTHING_KNOWN, id, name, number: isSealed(item) ? null : number, isSealed: isSealed(item) };
}

const fullView = (id: string, item: CatalogItem): CardRowView => ({
  ...lightView(id, item),
  nameLocal: item.nameLocal,
  setName: item.setName,
  gridImage: imageUrl(item, 'grid'),
  thumbImage: imageUrl(item, 'thumb'),
  hydrated: true,
});

interface DisplayNames {
  primary: string;
  secondary: string | null;
}

/** Users who read the item's own script see that name first. */
export function displayNames({ name, nameLocal }: CardRowView, preferLocal: boolean): DisplayNames {
  if (!nameLocal) return { primary: name, secondary: null };
  return preferLocal ? { primary: nameLocal, secondary: name } : { primary: name, secondary: nameLocal };
}

/** The colour in a picture's place: darker while the picture may still load, quiet where there is none. */
export function imagePlaceholderFill(view: CardRowView, image: string | null): string {
  return view.missing || (view.hydrated && !image) ? 'var(--surface-elevated)' : 'var(--skeleton)';
}
