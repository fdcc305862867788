/*
 * Draws one region of the menu with its flag, its name and the state of its category's download.
 * The phase is split into queued, busy and failed, of which at most one holds, and these decide
 * the icons as well as the spoken status. A press goes to the parent's onSelect, after a retry if
 * the download had failed.
 */
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { Spinner } from '@app/components/ui/Spinner';
import { CustomText } from '@app/components/ui/Text';
import { retryCategory } from '@app/lib/catalog/bootstrap/queue';
import { useCategoryPercent, useCategoryPhase } from '@app/lib/catalog/hooks';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import { REGION_CATEGORY, type Region } from '@app/lib/catalog/regions';
import { isBusyPhase } from '@app/lib/catalog/bootstrap/useCatalogAutoRetry';
import { useTranslation } from '@app/lib/i18n';
import { RegionFlag } from './RegionFlag';
import styles from './RegionSelector.module.css';

interface Props {
  region: Region;
  selected: boolean;
  onSelect: (region: Region) => void;
}

/** A region and how the download of its cards stands. One that failed is tried again by choosing it. */
export function RegionMenuRow({ region, selected, onSelect }: Props) {
  const { t } = useTranslation();
  const label = t(regionLabelKey(region));
  const category = REGION_CATEGORY[region];
  const phase = useCategoryPhase(category);
  // Text and not a number, so that "0%" still counts as a status below; a bare 0 would be falsy
  // and drop out.
  const percent = `${useCategoryPercent(category)}%`;
  const isQueued = phase === 'queued';
  // Queued is taken out first, so a waiting category gets its own icon instead of a spinner.
  const isBusy = !isQueued && isBusyPhase(phase);
  const hasFailed = phase === 'error';

  // False where none of the three holds. The label is then the name alone, and a selected row
  // shows its check mark; with a status, the download icons take that place and aria-checked still
  // tells of the selection.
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
        // Comes before onSelect and doesn't depend on it, so a failed region that is already the
        // current one can be retried too, although choosing it changes nothing else.
        if (hasFailed) retryCategory(category);
        onSelect(region);
      }}
    >
      <RegionFlag region={region} size={24} />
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
