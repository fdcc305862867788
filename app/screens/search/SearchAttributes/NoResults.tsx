/*
 * Tells the user that the current region has nothing for the query and points to the region
 * selector as the way on.
 */
import { CustomText } from '@app/components/ui/Text';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import { isRegion } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import styles from './SearchAttributes.module.css';

/** Points at the flag in the header: another region may have what this one lacks. */
export function NoResults() {
  const { t } = useTranslation();
  const region = useAppState(({ listReducer }) => listReducer.region);
  // A stored region that isn't a known one is named as 'en', so the label key is always looked up
  // for a real region.
  const name = t(regionLabelKey(isRegion(region) ? region : 'en'));
  return (
    <div className={styles.none}>
      <div className={styles.pointer} aria-hidden>
        ^
      </div>
      <CustomText as="p" role="status">
        {t('screens:searchAttributes.noResultsIn', { region: name })}
      </CustomText>
      <CustomText as="p">{t('screens:searchAttributes.useToggle')}</CustomText>
    </div>
  );
}
