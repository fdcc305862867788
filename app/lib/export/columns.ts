/** The columns of each kind of export, in the order of the file. */
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';

/**
 * The literal types kept by `as const` are what CsvColumn and the card cells in rows.ts are made
 * of, so a name changed here must change there too.
 */
export const CSV_CARD_COLUMNS = [
  'id',
  'name',
  'pokedexNumber',
  'number',
  'rarity',
  'types',
  'subtypes',
  'artist',
  'series',
  'setName',
  'variant',
] as const;

const VERSION_COLUMNS = [
  'condition',
  'language',
  'gradingCompany',
  'grade',
  'gradeName',
  'certNumber',
] as const;

/**
 * `value`, `unitValue` and `totalValue` are in the one `currency` of the row, while `customValue`
 * keeps the currency it was entered in.
 */
export const CSV_LIST_COLUMNS = [
  ...CSV_CARD_COLUMNS,
  ...VERSION_COLUMNS,
  'tcgId',
  'qty',
  'currency',
  'value',
  'customValue',
  'customValueCurrency',
  'valueModifierPercent',
  'unitValue',
  'totalValue',
] as const;

export const CSV_COLLECTION_COLUMNS = ['listName', ...CSV_LIST_COLUMNS] as const;

export const CSV_SCAN_COLUMNS = [
  ...CSV_CARD_COLUMNS,
  ...VERSION_COLUMNS,
  'tcgId',
  'qty',
  'currency',
  'value',
  'unitValue',
  'totalValue',
] as const;

export const CSV_PURCHASE_COLUMNS = ['purchasePrice', 'purchasePriceCurrency', 'purchaseDate'] as const;

export const SALE_COLUMNS = [
  'listName',
  ...CSV_CARD_COLUMNS,
  ...VERSION_COLUMNS,
  'qty',
  ...CSV_PURCHASE_COLUMNS,
  'soldPrice',
  'soldPriceCurrency',
  'fees',
  'shipping',
  'venue',
  'soldDate',
  'profit',
  'profitCurrency',
  'notes',
  'soldNote',
] as const;

/**
 * The sale columns bring in the purchase columns and `notes`, which is why withPurchase can append
 * them to a list's columns.
 */
export type CsvColumn = (typeof CSV_COLLECTION_COLUMNS)[number] | (typeof SALE_COLUMNS)[number];

/**
 * Appends at the end, so the columns before them keep their places. With the feature off, the
 * given array itself comes back.
 */
export const withPurchase = (columns: readonly CsvColumn[]): readonly CsvColumn[] =>
  COST_BASIS_SOLD_ENABLED ? [...columns, ...CSV_PURCHASE_COLUMNS, 'notes'] : columns;
