/*
 * A switch that turns the sticky filter in the store on or off. It keeps no state of its own: a
 * press dispatches the opposite of the stored flag together with the applied filter, and the
 * store's new value redraws it.
 */
import { setFilterSticky } from '@app/actions/collectionActions';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import type { CardFilter } from '@app/lib/cardFilter';
import { useTranslation } from '@app/lib/i18n';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import styles from './FilterSheet.module.css';

/** Takes the list's filter along to every other list. What is still being picked goes along once it is applied. */
export function KeepToggle({ applied }: { applied: CardFilter }) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // Selects the single flag, so the component depends on no other part of the list state. The
  // applied filter is sent along in both directions, when switching off as well.
  const isOn = useAppState(({ listReducer }) => listReducer.filterSticky);
  return (
    <Pressable
      role="switch"
      aria-checked={isOn}
      accessibilityLabel={t('components.filterCardsModal.keepA11y')}
      aria-description={t('components.filterCardsModal.keepHint')}
      onPress={() => dispatch(setFilterSticky(!isOn, applied))}
      className={styles.keep}
    >
      <MaterialDesignIcons name={isOn ? 'pin' : 'pin-outline'} size={16} />
      <CustomText numberOfLines={1}>{t('components.filterCardsModal.keep')}</CustomText>
    </Pressable>
  );
}
