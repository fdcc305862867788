/*
 * Draws up to a given number of lines for groups of copies, each with its marks, quantity and unit
 * price, and where needed a closing line with the total. The groups and the total arrive already
 * computed; here they are only cut and formatted. The whole block is hidden from screen readers,
 * so the surrounding cell has to put the same facts into its own label.
 */
import { memo } from 'react';
import { LanguageBadge } from '@app/components/catalog/CardLanguage';
import { ConditionBadge } from '@app/components/catalog/Condition';
import { CustomText } from '@app/components/ui/Text';
import { getVariantShortLabel } from '@app/lib/catalog/variantTypes';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { GradeBadge } from './GradeBadge';
import { HOLDING_LINES, holdingsHasSummary, type HoldingGroup, type Holdings } from './holdings';
import styles from './lines.module.css';

interface Props {
  /**
   * The component is memoised and compares its props by reference, so changed copies have to come
   * as a new object to be drawn.
   */
  holdings: Holdings;
  /** Copies are told apart by their printings too. */
  showPrinting: boolean;
  currency: DisplayCurrency;
  maxLines?: number;
}

/** The user's copies with what one of them is worth, and the total. The cell around them speaks of them. */
export const CardHoldings = memo(function CardHoldings({
  holdings,
  showPrinting,
  currency,
  maxLines = HOLDING_LINES,
}: Props) {
  const { t } = useTranslation();
  const { groups, totalUsd } = holdings;
  // Without copies there is no element at all, not even an empty one.
  if (groups.length === 0) return null;
  // A price that can't be formatted shows as a dash, so an unknown value isn't mistaken for zero.
  const money = (usd: number | null) => formatConvertedPrice(usd, currency) ?? '–';
  // Groups that get no line. With 5 groups and 3 lines it is 2; with 2 groups it is -1, which is
  // why the text below asks for more than 0 while the total may still be shown.
  const hidden = groups.length - maxLines;
  return (
    <div aria-hidden className={styles.lines}>
      {groups.slice(0, maxLines).map((group) => (
        <div key={group.key} className={styles.line}>
          <Marks group={group} showPrinting={showPrinting} />
          <span dir="ltr">{`×${formatLocaleNumber(group.quantity)}`}</span>
          <CustomText tabular dir="ltr" className={styles.amount}>
            {money(group.unitUsd)}
          </CustomText>
        </div>
      ))}
      {holdingsHasSummary(holdings, maxLines) && (
        <div className={styles.line}>
          <CustomText numberOfLines={1} className={styles.text}>
            {hidden > 0 && t('components.cardsFlatlist.moreCopies', { n: hidden })}
          </CustomText>
          <span>{t('components.cardsFlatlist.copiesTotal')}</span>
          <CustomText tabular dir="ltr" className={styles.total}>
            {money(totalUsd)}
          </CustomText>
        </div>
      )}
    </div>
  );
});

/**
 * A grade takes the place of the condition, so a group never shows both. Language and condition
 * are left out where the group has none, and the printing appears only if the caller asks for it.
 */
const Marks = ({ group, showPrinting }: { group: HoldingGroup; showPrinting: boolean }) => (
  <span className={styles.marks}>
    {group.grade ? (
      <GradeBadge grade={group.grade} />
    ) : (
      group.condition && <ConditionBadge condition={group.condition} />
    )}
    {group.language && <LanguageBadge code={group.language} />}
    {showPrinting && (
      <CustomText dir="auto" numberOfLines={1}>
        {getVariantShortLabel(group.variant)}
      </CustomText>
    )}
  </span>
);
