/** A card's prices as the panels of its screen show them. Whoever draws them follows the names of the printings. */
import type { DisplayCurrency } from '@app/lib/currency';
import { GRADE_TIERS, type GradeTier } from '@app/lib/catalog/grading';
import type { CatalogItem, VariantPrice } from '@app/lib/catalog/queries';
import { conditionApplies } from '@app/lib/catalog/regions';
import { getVariantLabel, sortVariantCodes, type VariantCode } from '@app/lib/catalog/variantTypes';
import { formatConvertedPrice } from '@app/lib/i18n';
import type { Condition } from '@app/lib/userData/fields';
import { finite, roundMarket } from '@app/lib/userData/valuation';

type Item = CatalogItem | null | undefined;
type Currency = DisplayCurrency | null | undefined;

export interface VariantPriceRow {
  variant: VariantCode;
  label: string;
  market: string;
}

export interface PrintingChoice {
  code: VariantCode;
  label: string;
}

export interface ConditionPriceRow {
  condition: Condition;
  price: string;
}

export interface GradedPriceRow {
  tier: GradeTier;
  price: string;
  /** In US dollars. */
  value: number;
}

export interface GradedBar extends GradedPriceRow {
  /** The bar's length as a part of the longest one, from 0 to 1. */
  fraction: number;
}

/** Near mint is the market price itself. */
const PLAYED = [
  ['LP', 'lp'],
  ['MP', 'mp'],
  ['HP', 'hp'],
  ['DMG', 'dmg'],
] as const;

const choiceOf = (code: VariantCode): PrintingChoice => ({ code, label: getVariantLabel(code) });

export function itemVariantPrices(item: Item): VariantPrice[] {
  if (!item) return [];
  return sortVariantCodes(Object.keys(item.prices)).map((variant) => ({
    variant,
    market: item.prices[variant] ?? null,
  }));
}

/** The rows of prices by printing. Empty when there is only one printing. */
export function variantPriceRows(prices: readonly VariantPrice[], currency: Currency): VariantPriceRow[] {
  if (!currency || prices.length < 2) return [];
  return prices.map(({ variant, market }) => ({
    variant,
    label: getVariantLabel(variant),
    market: market === null ? '-' : (formatConvertedPrice(market, currency) ?? '–'),
  }));
}

/** Nobody prices played copies of Chinese cards. */
const hasConditionPrices = (item: CatalogItem): boolean => conditionApplies(item) && item.categoryId !== 1001;

export function conditionPrintingChoices(item: Item): PrintingChoice[] {
  if (!item || !hasConditionPrices(item)) return [];
  return item.variants
    .filter((code) => PLAYED.some(([, price]) => finite(item.conditionPrices[code]?.[price])))
    .map(choiceOf);
}

/** The chosen printing where it is one of the choices, else the first that has a market price. */
export function shownConditionPrinting(
  item: Item,
  choices: readonly PrintingChoice[],
  chosen: VariantCode | null,
): VariantCode | undefined {
  const isChoice = (code: VariantCode | null | undefined) => choices.some((choice) => choice.code === code);
  if (chosen !== null && isChoice(chosen)) return chosen;
  const priced = item?.variants.find((code) => finite(item.prices[code]));
  return isChoice(priced) ? priced : choices[0]?.code;
}

export function conditionPriceRows(
  item: Item,
  code: VariantCode | undefined,
  currency: Currency,
): ConditionPriceRow[] {
  const prices = item && code && hasConditionPrices(item) ? item.conditionPrices[code] : undefined;
  if (!prices) return [];
  return PLAYED.flatMap(([condition, key]) => {
    const price = shownPrice(prices[key], currency);
    return price === null ? [] : [{ condition, price }];
  });
}

const shownPrice = (usd: number | null, currency: Currency): string | null =>
  finite(usd) ? formatConvertedPrice(roundMarket(usd), currency) : null;

export const gradedPrintingChips = (item: Item): PrintingChoice[] =>
  item ? item.variants.filter((code) => item.gradedPrices[code]).map(choiceOf) : [];

/** The rows of graded prices. Empty unless all can be converted, since bars without figures tell nothing. */
export function gradedPriceRows(item: Item, code: VariantCode, currency: Currency): GradedPriceRow[] {
  const tiers = item?.gradedPrices[code] ?? {};
  const rows: GradedPriceRow[] = [];
  for (const tier of GRADE_TIERS) {
    const usd = tiers[tier];
    if (!finite(usd)) continue;
    const price = shownPrice(usd, currency);
    if (price === null) return [];
    rows.push({ tier, price, value: roundMarket(usd) });
  }
  return rows;
}

/** One scale from PSA's 10 down to 1; what other companies pay their 10s is told beside it. */
export function gradedBarLayout(rows: readonly GradedPriceRow[]): {
  bars: GradedBar[];
  tens: GradedPriceRow[];
} {
  const isBar = ({ tier }: GradedPriceRow) => tier === 'psa10' || /^\d/.test(tier);
  const bars = rows.filter(isBar);
  const dearest = Math.max(0, ...bars.map(({ value }) => value));
  return {
    bars: bars.map((row) => ({ ...row, fraction: dearest ? row.value / dearest : 0 })),
    tens: rows.filter((row) => !isBar(row)),
  };
}
