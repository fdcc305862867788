/*
 * Draws one toggle button for each entry of the regions passed in and marks the one equal to the
 * current value as pressed. It keeps no selection of its own: a tap reports the region through
 * onChange, and the mark moves when the parent passes the new value back.
 */
import { memo } from 'react';
import { Pressable } from '@app/components/ui/Pressable';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import type { Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { regionNameKey } from '@app/lib/market/movers';
import styles from './RegionSwitcher.module.css';

interface Props {
  regions: readonly Region[];
  value: Region;
  /**
   * Also runs when the region already chosen is tapped, so the parent has to accept a repeat of
   * the current value.
   */
  onChange: (region: Region) => void;
}

/** Chooses the region whose market a screen shows. */
export const RegionSwitcher = memo(function RegionSwitcher({ regions, value, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <div
      role="group"
      aria-label={t('screens:portfolioAnalytics.allocation.dimension.region')}
      className={styles.regions}
    >
      {regions.map((region) => (
        <Pressable
          key={region}
          aria-pressed={region === value}
          accessibilityLabel={t('screens:marketMovers.regionA11y', { region: t(regionNameKey(region)) })}
          onPress={() => onChange(region)}
          className={styles.region}
        >
          {t(regionLabelKey(region))}
        </Pressable>
      ))}
    </div>
  );
});
