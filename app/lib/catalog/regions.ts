/** The three catalogues, as their rows number them and as the user knows them. Loops follow the orders given here. */
import {
  CATEGORY_IDS,
  isRegion,
  REGION_CATEGORY,
  REGIONS,
  type CategoryId,
  type Region,
} from '@formats/cardData';

export { CATEGORY_IDS, isRegion, REGION_CATEGORY, REGIONS, type CategoryId, type Region };

export const CATEGORY_REGION: Readonly<Record<CategoryId, Region>> = { 3: 'en', 85: 'jp', 1001: 'zh' };

/** All of these must be on the device before the app can be used. */
export const REQUIRED_CATEGORIES = CATEGORY_IDS;

/** A positive safe integer. Maps and user data have it as decimal text. */
export type ItemId = number;

export const CHANGE_WINDOWS = ['7d', '30d', '3m', '6m'] as const;
export type ChangeWindow = (typeof CHANGE_WINDOWS)[number];
export const DEFAULT_CHANGE_WINDOW: ChangeWindow = '7d';

export const isCategoryId = (value: unknown): value is CategoryId =>
  CATEGORY_IDS.includes(value as CategoryId);

export const regionCategory = (value: unknown): CategoryId => (isRegion(value) ? REGION_CATEGORY[value] : 3);

export const isSafeId = (value: unknown): value is number =>
  Number.isSafeInteger(value) && (value as number) > 0;

export function toItemId(value: unknown): ItemId | null {
  const id = typeof value === 'string' && /^[1-9]\d*$/.test(value) ? Number(value) : value;
  return isSafeId(id) ? id : null;
}

export const toChangeWindow = (value: unknown): ChangeWindow =>
  CHANGE_WINDOWS.includes(value as ChangeWindow) ? (value as ChangeWindow) : DEFAULT_CHANGE_WINDOW;

export const isSealed = ({ productType }: { productType: number }): boolean => productType === 2;

/** Condition and grade mean nothing for a sealed product, nor for a card without printings. */
export const conditionApplies = (item: { productType: number; variants: readonly string[] }): boolean =>
  !isSealed(item) && item.variants.length > 0;
