/*
 * Names the set filter that the scanner's settings hold, and opens the selection screen on a
 * press. The component keeps no state of its own: clearing dispatches an empty filter to the
 * settings. With a backdrop the clear button is left out.
 */
import { useNavigation } from '@react-navigation/core';
import { updateSetting } from '@app/actions/scannerActions';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { parseFilterSet } from '@app/lib/catalog/scanner/scannerFilter';
import { useTranslation } from '@app/lib/i18n';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppDispatch } from '@app/store/useAppState';
import styles from './ScannerSetPicker.module.css';

/** The one set or series that is scanned, and the way to another. Over the camera it is its name alone. */
export function ScannerSetPicker({ backdrop = false }: { backdrop?: boolean }) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const navigation = useNavigation();
  const { filterSet } = useScannerSettings();
  // An empty parsed name also falls back to the text for all sets, because of || instead of ??.
  // The clear button tests filterSet itself, so a filter without a name can still be removed.
  const name = parseFilterSet(filterSet).name || t('components.scannerSetPicker.allSetsShort');
  return (
    <span className={styles.picker}>
      {filterSet && !backdrop && (
        <IconButton
          icon="close"
          size={24}
          accessibilityLabel={t('components.scannerSetPicker.clearFilter')}
          onPress={() => dispatch(updateSetting('filterSet', ''))}
        />
      )}
      <Pressable
        accessibilityLabel={`${t('navigation.headers.scannerSetSelection')}: ${name}`}
        className={backdrop ? styles.plain : styles.box}
        data-filtered={filterSet ? '' : undefined}
        onPress={() => navigation.navigate('ScannerSetSelection')}
      >
        <CustomText dir="auto" numberOfLines={1}>
          {name}
        </CustomText>
      </Pressable>
    </span>
  );
}
