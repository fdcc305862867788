/**
 * What one copy is worth in US dollars. Every total and every analysis rests on this one rule; a copy without a value is
 * unpriced, which is not the same as worth nothing.
 */
import { gradedPriceOf, type GradedTiers } from '@app/lib/catalog/grading';
import type { ConditionPrices, ProductType } from '@app/lib/catalog/queries';
import type { CategoryId } from '@app/lib/catalog/regions';
import { shownCondition, type Condition, type WatchGrade } from './fields';

/** What its owner says of a copy. */
export interface RowValueInput {
  condition: string | null;
  customValue: number | null;
  /** Null for US dollars. */
  customValueCurrency: string | null;
  modifierPercent: number | null;
  grade: WatchGrade | null;
}

/** What the catalogue says of its card and printing, in US dollars. */
export interface ItemPriceInput {
  categoryId: CategoryId;
  productType: ProductType;
  hasPrintings: boolean;
  headline: number | null;
  variantPrice: number | null;
  variantConditions: ConditionPrices | null;
  variantGraded: GradedTiers | null;
}

/** Null when the currency's rate isn't known. */
export type ToUsd = (amount: number, currency: string | null) => number | null;

type Played = Exclude<Condition, 'NM'>;

const PLAYED: Readonly<Record<Played, { factor: number; price: keyof ConditionPrices }>> = {
  LP: { factor: 0.75, price: 'lp' },
  MP: { factor: 0.525, price: 'mp' },
  HP: { factor: 0.375, price: 'hp' },
  DMG: { factor: 0.3, price: 'dmg' },
};

const playedOf = (condition: string | null) =>
  condition !== null && Object.hasOwn(PLAYED, condition) ? PLAYED[condition as Played] : undefined;

export const finite = (value: unknown): value is number => Number.isFinite(value);

/** To the cent, and from 100 on to the dollar. */
export const roundMarket = (price: number): number =>
  price < 100 ? Number(price.toFixed(2)) : Math.round(price);

export function marketPriceOf({
  hasPrintings,
  headline,
  variantPrice,
}: Pick<ItemPriceInput, 'hasPrintings' | 'headline' | 'variantPrice'>): number | null {
  const price = hasPrintings ? variantPrice : headline;
  return finite(price) ? price : null;
}

export const conditionMultiplier = (condition: string | null): number => playedOf(condition)?.factor ?? 1;

export const isConditionAdjusted = (
  copy: Omit<RowValueInput, 'customValueCurrency'>,
  item: Pick<ItemPriceInput, 'productType' | 'hasPrintings'>,
): boolean =>
  !copy.grade &&
  copy.customValue === null &&
  copy.modifierPercent === null &&
  item.productType !== 2 &&
  item.hasPrintings &&
  shownCondition(copy.condition as Condition | null) !== 'NM';

export function rowUnitValueUsd(copy: RowValueInput, item: ItemPriceInput, toUsd: ToUsd): number | null {
  const { customValue, customValueCurrency, modifierPercent, grade, condition } = copy;
  if (customValue !== null) return finite(customValue) ? toUsd(customValue, customValueCurrency) : null;

  const modifier = finite(modifierPercent) ? 1 + modifierPercent / 100 : 1;
  if (grade) {
    const tier = gradedPriceOf(item.variantGraded, grade);
    return tier === null ? null : roundMarket(tier) * modifier;
  }

  const played = isConditionAdjusted(copy, item) ? playedOf(condition) : undefined;
  // Chinese cards have no prices of played copies.
  const playedPrice = played && item.categoryId !== 1001 ? item.variantConditions?.[played.price] : null;
  if (finite(playedPrice)) return roundMarket(playedPrice);

  const market = marketPriceOf(item);
  return market === null ? null : roundMarket(market) * modifier * (played?.factor ?? 1);
}
