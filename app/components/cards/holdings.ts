/** The user's copies of one item, with like copies merged into lines that each have a value. */
import { useMemo } from 'react';
import { languageName } from '@app/components/catalog/CardLanguage';
import { conditionNameKey } from '@app/components/catalog/Condition/conditionLabels';
import { itemPriceInput } from '@app/lib/prices/itemPrices';
import { isLanguageCode, type CardLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies, toItemId } from '@app/lib/catalog/regions';
import { getVariantShortLabel, sortVariantCodes, type VariantCode } from '@app/lib/catalog/variantTypes';
import { useToUsd } from '@app/lib/currency';
import { formatLocaleNumber, type Translate } from '@app/lib/i18n';
import { CONDITIONS, shownCondition, type Condition, type WatchGrade } from '@app/lib/userData/fields';
import { useCardRows } from '@app/lib/userData/hooks';
import type { CollectionRow } from '@app/lib/userData/records';
import { rowUnitValueUsd, type ToUsd } from '@app/lib/userData/valuation';
import { compareText } from '@app/utils/compareText';
import { sumOfKnown } from '@app/utils/sums';
import { gradeA11yLabel } from './gradeLabels';

/**
 * One line of like copies. Grade and condition exclude each other: a graded copy has its condition
 * set to null, whatever its row says.
 */
export interface HoldingGroup {
  /** Identifies the group among the item's others. */
  key: string;
  variant: VariantCode;
  grade: WatchGrade | null;
  /** Null for graded copies, and where conditions mean nothing. */
  condition: Condition | null;
  /**
   * Null also where the row holds something that isn't a known language code.
   */
  language: CardLanguage | null;
  quantity: number;
  /**
   * The value of a single copy; null means that there is no price, which is not the same as 0.
   */
  unitUsd: number | null;
}

export interface Holdings {
  /** The most valuable first. */
  groups: readonly HoldingGroup[];
  quantity: number;
  /**
   * Lines without a price add nothing to it.
   */
  totalUsd: number | null;
}

type MaybeItem = CatalogItem | null | undefined;

/** Every empty answer is this very object. */
export const NO_HOLDINGS: Holdings = Object.freeze({ groups: [], quantity: 0, totalUsd: null });

/** The copies of an item in one list, or in all lists when the scope is null. */
export function useHoldings(itemId: string, item: MaybeItem, scope: string | null): Holdings {
  // A hook can't be skipped, so it is called with an empty id where there is no item or the id
  // isn't valid.
  const rows = useCardRows(item && toItemId(itemId) !== null ? itemId : '');
  const convert = useToUsd();
  // Keeps the same result until the rows, the item, the converter or the scope changes, so that
  // components given it needn't render anew.
  return useMemo(
    () => (item ? groupHoldings(rows, item, convert, scope) : NO_HOLDINGS),
    [rows, item, convert, scope],
  );
}

/**
 * Gives each row a key made of all that sets copies apart, adds up the quantities under equal
 * keys, then sorts the lines and sums them. It also works without an item, but then only custom
 * values give a price.
 */
export function groupHoldings(
  rows: readonly CollectionRow[],
  item: MaybeItem,
  convert: ToUsd,
  scope: string | null,
): Holdings {
  const merged = new Map<string, HoldingGroup>();
  for (const row of rows) {
    if (scope !== null && row.listId !== scope) continue;
    const group = groupOf(row, item, convert);
    const known = merged.get(group.key);
    // The group is replaced by a new object, not changed. Only the quantity needs adding up, as
    // all other fields are equal wherever the key is.
    merged.set(group.key, known ? { ...known, quantity: known.quantity + group.quantity } : group);
  }
  if (merged.size === 0) return NO_HOLDINGS;
  const groups = sortGroups([...merged.values()]);
  return {
    groups,
    quantity: groups.reduce((sum, { quantity }) => sum + quantity, 0),
    totalUsd: sumOfKnown(groups.map(lineUsd)),
  };
}

function groupOf(row: CollectionRow, item: MaybeItem, convert: ToUsd): HoldingGroup {
  const { variant, quantity } = row;
  // Takes over just the fields that tell grades apart, so two copies with different certificates
  // can still share a line.
  const grade = row.grade && { company: row.grade.company, name: row.grade.name, number: row.grade.number };
  const condition = grade || (item && !conditionApplies(item)) ? null : conditionOf(row, item);
  const language = isLanguageCode(row.language) ? row.language : null;
  const unitUsd = unitValue(row, item, convert);
  const state = grade ? `g:${grade.company}:${grade.number ?? ''}:${grade.name}` : `c:${condition ?? ''}`;
  // The unit value is part of the key, so a copy with a custom value of 3 doesn't join those worth
  // 10: "n|c:NM||3" beside "n|c:NM||10". The "x" keeps unpriced copies apart from those worth 0.
  const key = [variant, state, language ?? '', unitUsd ?? 'x'].join('|');
  return { key, variant, grade, condition, language, quantity, unitUsd };
}

/**
 * Without an item the stored condition is kept as it is, and may be null; compareState allows for
 * that.
 */
const conditionOf = ({ condition }: CollectionRow, item: MaybeItem): Condition | null =>
  item ? shownCondition(condition) : condition;

/**
 * Market prices come from the item. Without one, only the row's custom value is left, converted
 * from its own currency.
 */
function unitValue(row: CollectionRow, item: MaybeItem, convert: ToUsd): number | null {
  if (item) return rowUnitValueUsd(row, itemPriceInput(item, row.variant), convert);
  return row.customValue === null ? null : convert(row.customValue, row.customValueCurrency);
}

/**
 * Lines are ranked by this, not by the unit value: three copies at 10 stand before one at 25.
 */
const lineUsd = ({ unitUsd, quantity }: HoldingGroup) => (unitUsd === null ? null : unitUsd * quantity);

/**
 * Sorts in place, which is fine for the fresh array that groupHoldings passes. Each comparison
 * counts only if those before it are equal; the key, unique to each line, comes last, so the order
 * never depends on that of the rows.
 */
function sortGroups(groups: HoldingGroup[]): HoldingGroup[] {
  const printings = sortVariantCodes([...new Set(groups.map(({ variant }) => variant))]);
  return groups.sort(
    (a, b) =>
      // Unpriced lines stand behind all others, even those that are worth nothing.
      (lineUsd(b) ?? -1) - (lineUsd(a) ?? -1) ||
      b.quantity - a.quantity ||
      printings.indexOf(a.variant) - printings.indexOf(b.variant) ||
      compareState(a, b) ||
      compareText(a.language ?? '', b.language ?? '') ||
      compareText(a.key, b.key),
  );
}

/**
 * Graded copies stand before ungraded ones. Among graded ones the higher number comes first and a
 * grade without a number last; ungraded ones follow the order of CONDITIONS.
 */
function compareState(a: HoldingGroup, b: HoldingGroup): number {
  if (a.grade && b.grade)
    return (
      (b.grade.number ?? -1) - (a.grade.number ?? -1) ||
      compareText(a.grade.company, b.grade.company) ||
      compareText(a.grade.name, b.grade.name)
    );
  if (a.grade || b.grade) return a.grade ? -1 : 1;
  const place = ({ condition }: HoldingGroup) => CONDITIONS.indexOf(shownCondition(condition));
  return place(a) - place(b);
}

/**
 * With one printing or none, or without an item, naming it would tell nothing apart.
 */
export const holdingsShowPrinting = (item: MaybeItem): boolean => (item?.variants.length ?? 0) > 1;

export const HOLDING_LINES = 2;

/** A single copy is its own total. */
export const holdingsHasSummary = ({ quantity, groups }: Holdings, maxLines = HOLDING_LINES): boolean =>
  quantity > 1 || groups.length > maxLines;

/** The copies in words; nothing where there are none. */
export function copiesA11y(
  t: Translate,
  { groups, quantity, totalUsd }: Holdings,
  showPrinting: boolean,
  money: (usd: number | null) => string | null,
): string | null {
  if (groups.length === 0) return null;
  // Parts that are null or false are filtered out, while the number of copies and the price, or a
  // dash for it, always remain. The price is that of one copy: three at 10 dollars read "×3 $10",
  // and the 30 comes from the total below.
  const list = groups.map(({ grade, condition, language, variant, quantity: copies, unitUsd }) =>
    [
      grade ? gradeA11yLabel(grade) : condition && t(conditionNameKey(condition)),
      language && languageName(t, language),
      showPrinting && getVariantShortLabel(variant),
      `×${formatLocaleNumber(copies)}`,
      money(unitUsd) ?? '–',
    ]
      .filter(Boolean)
      .join(' '),
  );
  const copies = t('components.cardsFlatlist.yourCopies', { list: list.join(', ') });
  if (quantity <= 1) return copies;
  return `${copies}, ${t('components.cardsFlatlist.copiesTotal')} ${money(totalUsd) ?? '–'}`;
}
