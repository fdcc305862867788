/*
 * Lays out the figures of a collection and the day they were taken, formatted for the user's
 * language and currency. Without stats it draws nothing. StatsStripSkeleton reuses the same class
 * names, so changes to the layout concern both.
 */
import { SkeletonLine } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import type { ProfileStats } from '@app/services/social';
import { formatTimestampDay } from '@app/utils/calendarDates';
import styles from './Profile.module.css';

interface Props {
  stats: ProfileStats | null | undefined;
  /** The collector keeps amounts to themselves. */
  hideValues: boolean;
  currency: DisplayCurrency;
}

/** The figures of a collector's collection. */
export function StatsStrip({ stats, hideValues, currency }: Props) {
  const { t, i18n } = useTranslation();
  if (!stats) return null;
  const { valueUsd, cards, unique, setsCompleted, asOf } = stats;
  // The stored value is in US dollars and is converted for display. Null leaves the whole figure
  // out, label included, so a collector who hides amounts shows three figures instead of four.
  const value = hideValues ? null : formatConvertedPrice(valueUsd, currency);
  // An empty result drops the "as of" line instead of showing it without a date.
  const day = formatTimestampDay(asOf, i18n.language);
  return (
    <div className={styles.stats}>
      <dl className={styles.figures}>
        {value && <Stat label={t('social.stats.value')} value={value} />}
        <Stat label={t('social.stats.cards')} value={formatLocaleNumber(cards)} />
        <Stat label={t('social.stats.unique')} value={formatLocaleNumber(unique)} />
        <Stat label={t('social.stats.sets')} value={formatLocaleNumber(setsCompleted)} />
      </dl>
      {day && (
        <CustomText as="p" numberOfLines={1} className={styles.asOf}>
          {t('social.asOf', { date: day })}
        </CustomText>
      )}
    </div>
  );
}

/**
 * One label with its figure, as a dt and dd pair inside the dl above. Both stay on one line, and
 * the minimum scales let long texts shrink, the figure to 0.7 and the label to 0.8.
 */
const Stat = ({ label, value }: { label: string; value: string }) => (
  <div className={styles.stat}>
    <dt>
      <CustomText numberOfLines={1} minimumFontScale={0.8} className={styles.statLabel}>
        {label}
      </CustomText>
    </dt>
    <dd>
      <CustomText tabular numberOfLines={1} minimumFontScale={0.7} className={styles.statValue}>
        {value}
      </CustomText>
    </dd>
  </div>
);

/**
 * Four cells, as many as StatsStrip shows when the value is visible. It uses a div instead of a
 * dl, since there are no terms to describe yet.
 */
export const StatsStripSkeleton = () => (
  <div className={styles.stats}>
    <div className={styles.figures}>
      {Array.from({ length: 4 }, (_, cell) => (
        <div key={cell} className={styles.stat}>
          <SkeletonLine className={styles.statLabel} width={40} />
          <SkeletonLine className={styles.statValue} width={48} />
        </div>
      ))}
    </div>
    <SkeletonLine className={styles.asOf} width={96} />
  </div>
);
