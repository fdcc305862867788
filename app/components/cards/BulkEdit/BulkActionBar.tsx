/*
 * Draws a toolbar with the number of selected cards and two buttons while select mode is on. The
 * exported component reads only the mode, so the hooks of the inner one, with the count and the
 * tab bar's state, run only while there is a bar to draw. The edit button calls back to the
 * parent, while the exit button clears the selection directly.
 */
import { Button } from '@app/components/ui/Button';
import { useHideComponent } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useBulkSelectActions, useBulkSelectCount, useBulkSelectMode } from '@app/lib/bulkSelect';
import { useTranslation } from '@app/lib/i18n';
import { keepNoticesAbove } from '@app/lib/notices/clearance';
import { useLiveValue } from '@app/utils/liveValue';
import styles from './BulkEdit.module.css';

interface Props {
  onBulkEdit: () => void;
}

/** Stands on the tab bar while cards are selected, and says how many. */
export const BulkActionBar = (props: Props) => (useBulkSelectMode() ? <Bar {...props} /> : null);

function Bar({ onBulkEdit }: Props) {
  const { t } = useTranslation();
  // The count may be 0 while the bar still stands: editing is disabled then, but leaving stays
  // possible.
  const count = useBulkSelectCount();
  const { clearSelection } = useBulkSelectActions();
  // Decides over data-low: an empty string sets the attribute, while undefined leaves it out
  // altogether.
  const isTabBarHidden = useLiveValue(useHideComponent());
  return (
    <div
      ref={keepNoticesAbove}
      role="toolbar"
      className={styles.bar}
      data-low={isTabBarHidden ? '' : undefined}
    >
      <CustomText tabular role="status" className={styles.count}>
        {t('components.bulkActionBar.selected', { count })}
      </CustomText>
      <div className={styles.actions}>
        <Button compact mode="contained" disabled={count === 0} onPress={onBulkEdit}>
          {t('components.bulkActionBar.bulkEdit')}
        </Button>
        <Button compact mode="outlined" onPress={clearSelection}>
          {t('components.bulkActionBar.exit')}
        </Button>
      </div>
    </div>
  );
}
