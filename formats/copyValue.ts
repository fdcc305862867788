/**
 * What one copy is worth in US dollars. Every total and every analysis of the app and the history that its backend keeps
 * rest on this one rule; a copy without a value is unpriced, which is not the same as worth nothing.
 */
import { GRADE_TIERS, type CategoryId, type GradeTier } from './cardData.ts';

export interface GradeName {
  /** The company's code in lower case, such as "psa". */
  company: string;
  /** The grade's name as on the label, such as "GEM-MT". */
  name: string;
  /** Null for a copy that is only said to be authentic. */
  number: number | null;
}

/** Prices in US dollars. A printing without any graded price has null instead of an empty record. */
export type GradedTiers = Readonly<Partial<Record<GradeTier, number>>>;

export const isGradeTier = (text: unknown): text is GradeTier => GRADE_TIERS.includes(text as GradeTier);

/** The key of the grade's price, which may be one that nobody prices, such as "8.5". */
export function gradeTierKey({ company, name, number }: GradeName): string | null {
  if (number === null) return null;
  if (number !== 10) return String(number);
  if (company === 'bgs' && /black/i.test(name)) return 'bgs10b';
  if (company === 'cgc' && /pristine/i.test(name)) return 'cgc10p';
  return `${company}10`;
}

const BEST_TENS: Readonly<Record<string, string>> = { bgs10b: 'BGS 10 BL', cgc10p: 'CGC 10 PR' };

/** A short name of a grade for badges and lists, such as "PSA 10". */
export function gradeShortLabel(grade: GradeName): string {
  const company = grade.company.toUpperCase();
  const key = gradeTierKey(grade);
  return key === null ? `${company} AUTH` : (BEST_TENS[key] ?? `${company} ${grade.number}`);
}

export function gradedPriceOf(
  tiers: GradedTiers | null | undefined,
  grade: GradeName | null | undefined,
): number | null {
  const key = grade ? gradeTierKey(grade) : null;
  const price = tiers && isGradeTier(key) ? tiers[key] : undefined;
  return isPrice(price) ? price : null;
}

export const isPrice = (value: unknown): value is number => finite(value) && value > 0;

/** The owner's details of a copy that its value depends on. */
export interface RowValueInput {
  condition: string | null;
  customValue: number | null;
  /** Null for US dollars. */
  customValueCurrency: string | null;
  modifierPercent: number | null;
  grade: GradeName | null;
}

/** The prices of a copy's card and printing, in US dollars. */
export interface ItemPriceInput {
  categoryId: CategoryId;
  /** 1 for a card, 2 for a sealed product. */
  productType: 1 | 2;
  hasPrintings: boolean;
  headline: number | null;
  variantPrice: number | null;
  variantConditions: PlayedPrices | null;
  variantGraded: GradedTiers | null;
}

/** Null when the currency's rate isn't known. */
export type ToUsd = (amount: number, currency: string | null) => number | null;

type PlayedPrices = Readonly<Record<'lp' | 'mp' | 'hp' | 'dmg', number | null>>;

const PLAYED: Readonly<Record<string, { factor: number; price: keyof PlayedPrices }>> = {
  LP: { factor: 0.75, price: 'lp' },
  MP: { factor: 0.525, price: 'mp' },
  HP: { factor: 0.375, price: 'hp' },
  DMG: { factor: 0.3, price: 'dmg' },
};

const playedOf = (condition: string | null) =>
  condition !== null && Object.hasOwn(PLAYED, condition) ? PLAYED[condition] : undefined;

export const finite = (value: unknown): value is number => Number.isFinite(value);

/** Rounds a price to the cent, and from 100 dollars on to the dollar. */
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
  (copy.condition ?? 'NM') !== 'NM';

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
