/*
 * Writes one line under a chosen condition with its percentage and, where there is one, the copy's
 * price in the user's currency. The figures come from conditionHintParts in dollars and are
 * converted for display.
 */
import { conditionHintParts, conditionNameKey } from '@app/components/catalog/Condition';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import type { Condition } from '@app/lib/userData/fields';
import { useAppState } from '@app/store/useAppState';
import { Hint } from './formFieldPieces';

interface Props {
  item: CatalogItem;
  variant: VariantCode;
  condition: Condition;
  /** The owner values the copy, so that the condition does nothing to it. */
  overrideOn: boolean;
}

/** Tells how the chosen condition changes a copy's value. */
export function ConditionValueHint({ item, variant, condition, overrideOn }: Props) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // With a price, pct is the ratio of the two values: 13 against a near-mint 20 gives 65. With an
  // override or no near-mint price, priceUsd is null and pct is the condition's general
  // percentage.
  const { pct, priceUsd } = conditionHintParts(item, variant, condition, overrideOn);
  const price = formatConvertedPrice(priceUsd, currency);
  const detail =
    price === null
      ? t('components.condition.hint.multiplier', { pct })
      : t('components.condition.hint.withPrice', { price, pct });
  return (
    <Hint>{t('components.condition.hint.line', { label: t(conditionNameKey(condition)), detail })}</Hint>
  );
}
