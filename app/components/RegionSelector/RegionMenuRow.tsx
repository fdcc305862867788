/*
 * Draws one region as a radio item of a menu, with the state of its category's download at the
 * end. The region is mapped to a category, whose phase and percentage come from hooks, so the row
 * follows the download. From the phase it derives the flags that choose both the icons and the
 * spoken status.
 */
import { MaterialDesignIcons } from '@app/components/Icon';
import { Pressable } from '@app/components/Pressable';
import { Spinner } from '@app/components/Spinner';
import { CustomText } from '@app/components/Text';
import { retryCategory } from '@app/lib/catalog/bootstrapQueue';
import { useCategoryPercent, useCategoryPhase } from '@app/lib/catalog/hooks';
import type { RegionOption } from '@app/lib/catalog/regionLabels';
import { REGION_CATEGORY, type Region } from '@app/lib/catalog/regions';
import { isBusyPhase } from '@app/lib/catalog/useCatalogAutoRetry';
import { useTranslation } from '@app/lib/i18n';
import styles from './RegionSelector.module.css';

interface Props {
  option: RegionOption;
  selected: boolean;
  onSelect: (region: Region) => void;
}

/** A region and how the download of its cards stands. One that failed is tried again by choosing it. */
export function RegionMenuRow({ option: { region, flag, label }, selected, onSelect }: Props) {
  const { t } = useTranslation();
  const category = REGION_CATEGORY[region];
  const phase = useCategoryPhase(category);
  const percent = `${useCategoryPercent(category)}%`;
  const isQueued = phase === 'queued';
  // Queued is taken out, so a waiting region shows its own icon and not a spinner with a
  // percentage.
  const isBusy = !isQueued && isBusyPhase(phase);
  const hasFailed = phase === 'error';

  // The first that applies wins. The percentage is text, so `0%` counts as a status too; with
  // none, this is false, and only then does a selected row get its check mark.
  const status =
    (isBusy && percent) ||
    (isQueued && t('screens:download.status.queued')) ||
    (hasFailed && t('screens:download.retry'));
  return (
    <Pressable
      role="menuitemradio"
      aria-checked={selected}
      tabIndex={-1}
      accessibilityLabel={status ? `${label}, ${status}` : label}
      testID={`region-menu-item-${region}`}
      className={styles.row}
      onPress={() => {
        // The retry comes on top of the choice: a failed region is selected all the same.
        if (hasFailed) retryCategory(category);
        onSelect(region);
      }}
    >
      <span className={styles.rowFlag}>{flag}</span>
      <CustomText numberOfLines={1} className={styles.name}>
        {label}
      </CustomText>
      <span className={styles.state}>
        {isBusy && (
          <>
            <Spinner size={18} color="var(--primary)" />
            <CustomText variant="caption" tabular>
              {percent}
            </CustomText>
          </>
        )}
        {isQueued && <MaterialDesignIcons name="progress-download" size={20} />}
        {hasFailed && (
          <>
            <MaterialDesignIcons name="alert-circle-outline" size={20} color="var(--destructive)" />
            <MaterialDesignIcons name="refresh" size={20} color="var(--destructive)" />
          </>
        )}
        {selected && !status && <MaterialDesignIcons name="check" size={20} color="var(--primary-text)" />}
      </span>
    </Pressable>
  );
}
