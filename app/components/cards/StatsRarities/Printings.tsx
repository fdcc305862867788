/*
 * Lists the printings with a total and, unless totals are hidden, the collected share as a bar.
 * The rows stand open or fold behind a toggle, depending on alwaysOpen. How the toggle was left is
 * kept in a module variable as well as in state, so it outlives the component.
 */
import { useState } from 'react';
import { Collapsible } from '@app/components/ui/Collapsible';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { ProgressBar } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { getVariantLabel, type VariantCode } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import type { CollectedStats } from './counts';
import { countA11y, countText } from './countTexts';
import styles from './StatsRarities.module.css';

/** Printings start as the user has last left them in any list, and folded when the app is started. */
let wasOpened = false;

interface Props {
  /**
   * Each code needs an entry in variantCountsTotal, which is read without a fallback. A missing
   * collected count is taken as 0.
   */
  printings: readonly VariantCode[];
  stats: CollectedStats;
  hideTotals: boolean;
  alwaysOpen: boolean;
}

/** A bar for each printing. */
export function Printings({ printings, stats, hideTotals, alwaysOpen }: Props) {
  const { t } = useTranslation();
  // The shared value is read on mount only. Another instance that is already mounted keeps its own
  // state when this one is toggled.
  const [isOpen, setOpen] = useState(wasOpened);
  const rows = (
    <div className={styles.printings} data-dense={hideTotals || undefined}>
      {printings.map((code) => (
        <Printing
          key={code}
          label={getVariantLabel(code)}
          total={stats.variantCountsTotal[code]!}
          collected={hideTotals ? null : (stats.variantCountsCollected[code] ?? 0)}
          animate={alwaysOpen || isOpen}
        />
      ))}
    </div>
  );
  // Comes after the hooks, whose order must not change between renders. Without a toggle, the
  // remembered state stays as it is.
  if (alwaysOpen) return rows;
  const toggle = () => {
    // Written beside the state, since a plain variable causes no render and the state is gone
    // after unmounting.
    wasOpened = !isOpen;
    setOpen(!isOpen);
  };
  return (
    <>
      <Pressable aria-expanded={isOpen} onPress={toggle} className={styles.toggle}>
        {isOpen
          ? t('components.statsRarities.hideVariantStats')
          : t('components.statsRarities.showVariantStats')}
        <span className={styles.chevron}>
          <MaterialDesignIcons name="chevron-down" size={20} />
        </span>
      </Pressable>
      <Collapsible expanded={isOpen}>{rows}</Collapsible>
    </>
  );
}

interface PrintingProps {
  label: string;
  total: number;
  /**
   * Null means that ownership isn't shown, and then the bar is left out; 0 draws an empty bar.
   */
  collected: number | null;
  animate: boolean;
}

/**
 * As a single image with a label, the row is read as one sentence instead of as loose numbers.
 */
function Printing({ label, total, collected, animate }: PrintingProps) {
  const { t } = useTranslation();
  // With 1 of 8 collected this is 0.125, shown as 13%. At 0 collected the bar stays, but the
  // percentage is left out.
  const share = (collected ?? 0) / total;
  return (
    <div role="img" aria-label={countA11y(t, label, total, collected)}>
      <div className={styles.printing}>
        <CustomText numberOfLines={1}>{label}</CustomText>
        <CustomText tabular dir="ltr">
          {countText(total, collected)}
        </CustomText>
      </div>
      {collected !== null && (
        <div className={styles.progress}>
          <ProgressBar progress={share} animate={animate} className={styles.bar} />
          <CustomText tabular dir="ltr" className={styles.percent}>
            {collected > 0 && `${Math.round(share * 100)}%`}
          </CustomText>
        </div>
      )}
    </div>
  );
}
