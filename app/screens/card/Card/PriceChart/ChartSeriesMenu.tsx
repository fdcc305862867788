/*
 * Offers a menu of the ungraded price and the grades given in tiers, and reports the choice to its
 * parent, which holds it. With no tiers there is nothing to choose between and the menu isn't
 * drawn.
 */
import { SelectAnchor, SelectMenu } from '@app/components/ui/SelectMenu';
import type { GradeTier } from '@app/lib/catalog/grading';
import { useTranslation } from '@app/lib/i18n';
import styles from './PriceChart.module.css';

interface ChartTier {
  tier: GradeTier;
  label: string;
  price: string;
}

interface Props {
  tiers: readonly ChartTier[];
  /** Null for copies without a grade. */
  selected: GradeTier | null;
  onSelect: (tier: GradeTier | null) => void;
}

/**
 * Null travels through the menu as this string: it replaces a null selection on the way in and
 * becomes null again in onSelect, so the parent never sees it.
 */
const UNGRADED = 'ungraded';

/** Chooses the price that the line shows: that of ungraded copies, or of one grade. */
export function ChartSeriesMenu({ tiers, selected, onSelect }: Props) {
  const { t } = useTranslation();
  if (tiers.length === 0) return null;
  const ungraded = t('components.grading.series.ungraded');
  // A selected grade that isn't among the tiers falls back to the ungraded label.
  const label = tiers.find(({ tier }) => tier === selected)?.label ?? ungraded;
  return (
    <SelectMenu<GradeTier | typeof UNGRADED>
      options={[
        { value: UNGRADED, label: ungraded },
        ...tiers.map(({ tier, price, ...rest }) => ({ value: tier, trailing: price, ...rest })),
      ]}
      value={selected ?? UNGRADED}
      onSelect={(value) => onSelect(value === UNGRADED ? null : value)}
      optionMinWidth={220}
      className={styles.series}
      anchor={(menu) => (
        <SelectAnchor
          {...menu}
          compact
          label={label}
          accessibilityLabel={t('components.grading.series.a11y', { series: label })}
        />
      )}
    />
  );
}
