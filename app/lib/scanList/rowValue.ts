/** What one copy of a scanned card is worth. Null without a price, and while the card isn't in memory. */
import { toUsd } from '@app/lib/currency';
import { peekItem } from '@app/lib/catalog/itemCache';
import { resolveDefaultVariant } from '@app/lib/catalog/variantTypes';
import { formatConvertedPrice } from '@app/lib/i18n';
import { getValue, getValueConvertedWithSymbol } from '@app/lib/prices/cardValues';
import { itemPriceInput } from '@app/lib/prices/itemPrices';
import { rowUnitValueUsd } from '@app/lib/userData/valuation';
import { store } from '@app/store/handle';
import type { ScanRow } from './scanRow';

type Valued = Pick<ScanRow, 'cardId' | 'variant' | 'condition' | 'grade'>;

/**
 * A row without a condition counts as NM, so an ungraded row that isn't plain has some other
 * condition set.
 */
const isPlain = ({ grade, condition = 'NM' }: Valued) => !grade && condition === 'NM';

/** In US dollars. */
export function getScanRowValue(row: Valued): number | null {
  if (isPlain(row)) return getValue(row.cardId, row.variant);
  const item = peekItem(row.cardId);
  if (!item) return null;
  const { grade, condition } = row;
  // A row that names no printing is valued as the card's default one.
  const printing = row.variant ?? resolveDefaultVariant(item, 'primary') ?? '';
  // The condition can't be missing here when there is no grade, since isPlain has already caught
  // that case. A row with both is valued by its grade alone. The first three fields are null
  // because a scanned row carries no price or modifier of its own.
  const copy = {
    customValue: null,
    customValueCurrency: null,
    modifierPercent: null,
    condition: grade ? null : condition!,
    grade: grade ? { ...grade, cert: null } : null,
  };
  return rowUnitValueUsd(copy, itemPriceInput(item, printing), toUsd);
}

/** In the user's currency. */
export const getScanRowValueConvertedWithSymbol = (row: Valued): string | null =>
  isPlain(row)
    ? getValueConvertedWithSymbol(row.cardId, row.variant)
    : formatConvertedPrice(getScanRowValue(row), store.getState().loginReducer.currency);
