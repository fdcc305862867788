/*
 * Shows the current region's flag as a button that opens a menu of all regions. The choice is kept
 * in the store: a pick dispatches the new region, and the flag and the selected row follow from
 * the next read. Opening the menu also marks the onboarding hint for this flag as seen.
 */
import { setRegion } from '@app/actions/collectionActions';
import { Pressable } from '@app/components/ui/Pressable';
import { AnchoredMenu } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import { regionLabelKey, regionSwitchedKey } from '@app/lib/catalog/regionLabels';
import { isRegion, REGIONS, type Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { markRegionHintSeen } from '@app/lib/onboarding/regionHint';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { RegionFlag } from './RegionFlag';
import { RegionMenuRow } from './RegionMenuRow';
import styles from './RegionSelector.module.css';

/** The flag of the cards that the user looks at, and the way to those of another region. */
export function RegionSelector() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const stored = useAppState(({ listReducer }) => listReducer.region);
  // A stored value that isn't a known region shows as English, without being written back.
  const current = isRegion(stored) ? stored : 'en';

  function pick(region: Region) {
    // Compares with the stored value and not with current: if the store holds something unknown,
    // English is shown, yet choosing it still saves it. Choosing the region already stored gives
    // no dispatch and no notice.
    if (region === stored) return;
    dispatch(setRegion(region));
    notify({ messageKey: regionSwitchedKey(region) });
  }

  return (
    <AnchoredMenu
      testID="region-menu"
      minWidth={212}
      anchor={({ expanded, onOpen }) => (
        <Pressable
          testID="region-flag"
          accessibilityLabel={t('components.regionSelector.a11yRegion', {
            region: t(regionLabelKey(current)),
          })}
          aria-haspopup="menu"
          aria-expanded={expanded}
          className={styles.anchor}
          onPress={() => {
            // Whoever opens the menu has found the flag, so the hint is marked even if no region
            // is then chosen.
            markRegionHintSeen();
            onOpen();
          }}
        >
          <RegionFlag region={current} size={26} />
        </Pressable>
      )}
    >
      {(close) => (
        <>
          <CustomText as="div" numberOfLines={1} className={styles.title}>
            {t('components.regionSelector.title')}
          </CustomText>
          {REGIONS.map((region) => (
            <RegionMenuRow
              key={region}
              region={region}
              selected={region === current}
              onSelect={() => {
                // Closing stands apart from pick, which may return early, so the menu also closes
                // when the current region is chosen again.
                close();
                pick(region);
              }}
            />
          ))}
        </>
      )}
    </AnchoredMenu>
  );
}
