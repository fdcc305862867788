/** How conditions are called, and what they do to a copy's value. */
import { itemPriceInput } from '@app/lib/prices/itemPrices';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { toUsd } from '@app/lib/currency';
import type { Translate } from '@app/lib/i18n';
import type { Condition } from '@app/lib/userData/fields';
import { conditionMultiplier, rowUnitValueUsd } from '@app/lib/userData/valuation';

export { conditionApplies } from '@app/lib/catalog/regions';
export { shownCondition } from '@app/lib/userData/fields';

export const conditionKey = (condition: Condition): string => condition.toLowerCase();

export const conditionNameKey = (condition: Condition): string =>
  `components.condition.names.${conditionKey(condition)}`;

/** The share of its near-mint value that a copy is usually counted at. */
export const conditionPercent = (condition: Condition): number =>
  Math.round(conditionMultiplier(condition) * 100);

interface ConditionHint {
  pct: number;
  /** Null where there is no price, or the owner has set another value. */
  priceUsd: number | null;
}

/** The worth of one copy in this condition, by the catalogue's own price for it where there is one. */
export function conditionHintParts(
  item: CatalogItem,
  variant: VariantCode,
  condition: Condition,
  overrideOn: boolean,
): ConditionHint {
  const input = itemPriceInput(item, variant);
  const valueIn = (state: Condition) => rowUnitValueUsd({ ...PLAIN_COPY, condition: state }, input, toUsd);
  const nearMint = overrideOn ? null : valueIn('NM');
  const priceUsd = nearMint !== null && nearMint > 0 ? valueIn(condition) : null;
  if (nearMint === null || priceUsd === null) return { pct: conditionPercent(condition), priceUsd: null };
  return { pct: Math.round((priceUsd / nearMint) * 100), priceUsd };
}

const PLAIN_COPY = { customValue: null, customValueCurrency: null, modifierPercent: null, grade: null };

// Private characters, which no text holds, stand for missing parts until the sentence is whole.
const NO_VARIANT = '\ue000';
const NO_CONDITION = '\ue001';
const MISSING = /[\ue000\ue001][^\p{L}\p{N}\ue000\ue001]*/gu;

/** Speaks of a row of copies. A missing part goes with the comma, or whatever a language writes, that follows it. */
export function entryRowA11yLabel(
  t: Translate,
  variant: string,
  condition: string,
  quantity: number,
  extra = '',
): string {
  return t('components.collectionEntry.rowA11y', {
    variant: variant || NO_VARIANT,
    condition: [condition, extra].filter(Boolean).join(' · ') || NO_CONDITION,
    qty: quantity,
  }).replace(MISSING, '');
}
