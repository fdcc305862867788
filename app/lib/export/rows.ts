/**
 * The rows of exported files, one for each copy or sale: the card as the catalogue has it, and values in the user's
 * currency.
 */
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { gradedPriceOf } from '@app/lib/catalog/grading';
import { isLanguageCode, languageEnglishName, shownLanguage } from '@app/lib/catalog/languages';
import { getItemsByIds, getSetsByIds, type CatalogItem, type CatalogSet } from '@app/lib/catalog/queries';
import { conditionApplies } from '@app/lib/catalog/regions';
import { translatedVariant } from '@app/lib/catalog/v3Variants';
import { getVariantLabel, type VariantCode } from '@app/lib/catalog/variantTypes';
import { toUsd, type DisplayCurrency } from '@app/lib/currency';
import { convertUsd } from '@app/lib/i18n';
import { speciesNumbers } from '@app/lib/pokedex/dexIds';
import { itemPriceInput } from '@app/lib/prices/itemPrices';
import type { SaleRow } from '@app/lib/sales/saleRow';
import { isSaleVenue, VENUE_BRAND } from '@app/lib/sales/saleVenues';
import type { Grade, PurchaseFields } from '@app/lib/userData/fields';
import type { CollectionRow } from '@app/lib/userData/records';
import { inSteps } from '@app/utils/inSteps';
import { marketPriceOf, roundMarket, rowUnitValueUsd } from '@app/lib/userData/valuation';
import type { CSV_CARD_COLUMNS, CsvColumn } from './columns';
import type { CsvCell } from './csvFiles';

export type CsvExportRow = Partial<Record<CsvColumn, CsvCell>>;

/** Copies to export, from wherever they are kept. */
export interface ExportEntry {
  cardId: string;
  variant: VariantCode;
  qty: number;
  condition: string | null;
  language: string | null;
  grade: Grade | null;
  /** The value that their owner has set for them. */
  worth?: Pick<CollectionRow, 'customValue' | 'customValueCurrency' | 'modifierPercent'>;
  listName?: string;
  purchase?: PurchaseFields;
  /** A printing of the app's older generation that waits for its translation. */
  v3Variant?: string;
}

const NO_WORTH = { customValue: null, customValueCurrency: null, modifierPercent: null };

/** So many items of the catalogue arrive within two frames. */
const ITEMS_A_QUESTION = 3000;

/** One row for each entry. Neither the catalogue's answers nor the work on them holds the page up. */
export async function buildExportRows(
  entries: readonly ExportEntry[],
  currency: DisplayCurrency,
): Promise<CsvExportRow[]> {
  const ids = [...new Set(entries.map(({ cardId }) => cardId))];
  const items = new Map<string, CatalogItem>();
  for (let from = 0; from < ids.length; from += ITEMS_A_QUESTION)
    for (const [id, item] of await getItemsByIds(ids.slice(from, from + ITEMS_A_QUESTION)))
      items.set(id, item);
  const setIds = new Set([...items.values()].map(({ setId }) => setId));
  const sets = await getSetsByIds([...setIds].filter((id) => id !== null));
  const rows: CsvExportRow[] = [];
  for await (const step of inSteps(entries))
    for (const entry of step) {
      const item = items.get(entry.cardId);
      rows.push(
        item ? cardRow(item, sets.get(item.setId ?? NaN), entry, currency) : unknownCardRow(entry, currency),
      );
    }
  return rows;
}

export async function buildSaleExportRows(
  sales: readonly SaleRow[],
  nameOfList: (listId: string | null) => string,
  currency: DisplayCurrency,
): Promise<CsvExportRow[]> {
  const entries = sales.map(({ sale }) => ({
    cardId: sale.itemId,
    variant: sale.variant,
    qty: sale.quantity,
    condition: sale.condition,
    language: sale.language,
    grade: sale.grade,
    listName: nameOfList(sale.listId),
    purchase: sale,
  }));
  const rows = await buildExportRows(entries, currency);
  return rows.map((row, at) => ({ ...row, ...saleCells(sales[at]!, currency) }));
}

function cardRow(
  item: CatalogItem,
  set: CatalogSet | undefined,
  entry: ExportEntry,
  currency: DisplayCurrency,
): CsvExportRow {
  const variant = printingOf(entry, item);
  const { grade } = entry;
  const prices = itemPriceInput(item, variant);
  const copy = { ...(entry.worth ?? NO_WORTH), condition: entry.condition, grade };
  const language = shownLanguage(categoryLanguages(item.categoryId), entry.language);
  const condition = !grade && conditionApplies(item) ? (entry.condition ?? 'NM') : null;

  const tier = grade ? gradedPriceOf(prices.variantGraded, grade) : null;
  // A withdrawn item still has its last market price.
  const market = marketPriceOf({
    ...prices,
    headline: item.headline,
    variantPrice: item.prices[variant] ?? null,
  });
  const value = grade ? tier && roundMarket(tier) : market;

  return rowOf(entry, currency, {
    name: item.name,
    pokedexNumber: speciesNumbers(item.dexIds).join('/'),
    number: item.number,
    rarity: item.rarity,
    types: item.types.join('/'),
    subtypes: item.subtypes.join('/'),
    artist: item.artist,
    series: set?.seriesName,
    setName: set?.name ?? item.setName,
    variant: getVariantLabel(variant),
    condition,
    language: language && languageEnglishName(language),
    tcgId: item.categoryId === 1001 ? null : item.id,
    value: moneyCell(value, currency),
    unitUsd: rowUnitValueUsd(copy, prices, toUsd),
  });
}

function printingOf(entry: ExportEntry, item: CatalogItem): VariantCode {
  const translated = translatedVariant(entry, item);
  return translated === undefined ? entry.variant : (translated ?? '');
}

/** The row of a card that the catalogue no longer has: only what its owner has entered is known. */
function unknownCardRow(entry: ExportEntry, currency: DisplayCurrency): CsvExportRow {
  const { customValue, customValueCurrency } = entry.worth ?? NO_WORTH;
  return rowOf(entry, currency, {
    variant: entry.variant,
    condition: entry.grade ? null : entry.condition,
    language: isLanguageCode(entry.language) ? languageEnglishName(entry.language) : null,
    unitUsd: customValue === null ? null : toUsd(customValue, customValueCurrency),
  });
}

type CardCells = Pick<
  CsvExportRow,
  (typeof CSV_CARD_COLUMNS)[number] | 'condition' | 'language' | 'tcgId' | 'value'
>;

/**
 * All cells stand in one literal: objects of this size that are put together from parts take JavaScript engines several
 * times as long, which a collection of 20,000 copies notices.
 */
function rowOf(
  { listName, cardId, grade, qty, worth, purchase }: ExportEntry,
  currency: DisplayCurrency,
  card: CardCells & { unitUsd: number | null },
): CsvExportRow {
  const { customValue, customValueCurrency, modifierPercent } = worth ?? NO_WORTH;
  const { unitUsd } = card;
  return {
    listName,
    id: cardId,
    name: card.name,
    pokedexNumber: card.pokedexNumber,
    number: card.number,
    rarity: card.rarity,
    types: card.types,
    subtypes: card.subtypes,
    artist: card.artist,
    series: card.series,
    setName: card.setName,
    variant: card.variant,
    condition: card.condition,
    language: card.language,
    gradingCompany: grade?.company.toUpperCase(),
    grade: grade?.number,
    gradeName: grade?.name,
    certNumber: grade?.cert,
    tcgId: card.tcgId,
    qty,
    currency: currency.code,
    value: card.value,
    customValue,
    customValueCurrency,
    valueModifierPercent: modifierPercent,
    unitValue: moneyCell(unitUsd, currency),
    totalValue: moneyCell(unitUsd === null ? null : unitUsd * qty, currency),
    purchasePrice: purchase?.purchasePrice,
    purchasePriceCurrency: purchase?.purchasePriceCurrency,
    purchaseDate: purchase?.purchaseDate,
    notes: purchase?.notes,
  };
}

/** Files are read by other programs too, so venues have the same names in every language. */
const VENUES_IN_FILES: Readonly<Record<string, string>> = {
  ...VENUE_BRAND,
  in_person: 'In person',
  other: 'Other',
};

export function saleCells({ sale, profitUsd }: SaleRow, currency: DisplayCurrency): CsvExportRow {
  return {
    soldPrice: sale.soldPrice,
    soldPriceCurrency: sale.soldPriceCurrency,
    fees: sale.fees,
    shipping: sale.shipping,
    venue: isSaleVenue(sale.venue) ? VENUES_IN_FILES[sale.venue] : sale.venue,
    soldDate: sale.soldDate,
    profit: moneyCell(profitUsd, currency),
    profitCurrency: currency.code,
    soldNote: sale.soldNote,
  };
}

/** With two decimals, whatever the currency: the file is for calculating. */
function moneyCell(usd: number | null, currency: DisplayCurrency): string | null {
  const text = convertUsd(usd, currency)?.toFixed(2) ?? null;
  return text === '-0.00' ? '0.00' : text;
}
