/** The counts and states that the filter button and the sheet's sections show. */
import { UNKNOWN_RARITY, type CardFilter, type ListKeys } from '@app/lib/cardFilter';
import { VALUE_GROUP } from '@app/lib/cardFilter/valueRange';
import { rarityAliasMap } from '@app/lib/catalog/rarity';

type Selection = Readonly<Record<string, boolean>>;

/** How many choices the filter stands for: both ends of a price range are one, and so are all names of a rarity. */
export function selectedCount(filter: CardFilter): number {
  return Object.entries(filter).reduce((sum, [group, values]) => {
    const selected = Object.keys(values).filter((value) => values[value]);
    if (group === VALUE_GROUP) return sum + Math.min(1, selected.length);
    return sum + (group === 'rarity' ? new Set(selected.map(rarityOf)).size : selected.length);
  }, 0);
}

const rarityOf = (name: string): string =>
  name === UNKNOWN_RARITY ? 'NA' : Object.hasOwn(rarityAliasMap, name) ? rarityAliasMap[name]! : name;

/** A single item can't be narrowed, but a filter that is there can always be changed. */
export function filterTriggerDisabled(ids: readonly string[], keys: ListKeys, filter: CardFilter): boolean {
  if (Object.keys(filter).length > 0) return false;
  const first = ids.findIndex((id) => keys.has(id));
  return first < 0 || !ids.some((id, place) => place > first && keys.has(id));
}

interface ChipEntry {
  value: string;
  /** How many items have the value. */
  count: number;
}

/** A single choice that all items share would change nothing. */
export function chipSectionShown(
  entries: readonly ChipEntry[],
  selection: Selection,
  total: number,
  isOn: (value: string) => boolean = (value) => selection[value] === true,
): boolean {
  return entries.length > 1 || entries.some(({ value, count }) => isOn(value) || count < total);
}
