/*
 * Draws the two marks of ownership on a card: a button that shows a count and opens the quick-add
 * sheet, and a plain symbol that renders nothing for a card without an ownership record. Both read
 * the user's holdings through hooks and keep no state of their own. The button doesn't change the
 * holdings itself: a tap hands the card and list to the sheet, and the new total comes back
 * through the hook, which sets off the bounce.
 */
import { useContext, useRef } from 'react';
import { ResultsEngagedContext } from '@app/components/cards/CardList/ResultsEngagedContext';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useListCardCounts, useOwned } from '@app/lib/userData/hooks';
import NavigationService from '@app/navigation/NavigationService';
import { openQuickAddSheet } from '@app/lib/sheets/quickAdd';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { useIsLoggedIn } from '../useIsLoggedIn';
import { bounceIn } from './bounceIn';
import styles from './icons.module.css';

interface Props {
  cardId: string;
  /** The list whose copies are counted; without one, all are. */
  listId?: string;
  size?: number;
}

/** Whether and how often the user owns a card. Tapped, it adds copies. */
export function CollectionIcon({ cardId, listId, size = 30 }: Props) {
  const { t } = useTranslation();
  const engage = useContext(ResultsEngagedContext);
  const isLoggedIn = useIsLoggedIn();
  const owned = useOwned(cardId)?.total;
  // Adds up the list's counts for this card, so counts of 2 and 1 give 3. A sum of 0 is falsy, and
  // the number drawn below then falls back to the total owned.
  const inList = Object.values(useListCardCounts(listId, cardId) ?? {}).reduce((sum, n) => sum + n, 0);
  const icon = useRef<SVGSVGElement>(null);

  // Tied to the total, not to the list's sum, so copies added elsewhere can set it off too.
  useWhenChanged(owned, () => bounceIn(icon.current));

  const add = () => {
    // Leaves before the bounce and the sheet, so a signed-out tap isn't reported as engagement
    // either.
    if (!isLoggedIn) return void NavigationService.navigate('AuthStack');
    bounceIn(icon.current);
    engage();
    openQuickAddSheet({ itemId: cardId, listId });
  };
  return (
    <Pressable
      accessibilityLabel={
        owned
          ? t('components.collectionIcon.inCollectionA11y', { n: owned })
          : t('components.collectionIcon.addA11y')
      }
      onPress={add}
      className={styles.button}
    >
      {owned !== undefined && (
        <CustomText tabular className={styles.count}>
          {inList || owned}
        </CustomText>
      )}
      <MaterialDesignIcons
        ref={icon}
        name={owned ? 'check-circle' : 'plus-circle-outline'}
        size={size}
        color={owned ? 'var(--success-text)' : undefined}
        className={owned ? undefined : styles.uncounted}
      />
    </Pressable>
  );
}

interface MarkProps {
  cardId: string;
  size?: number;
  /** Without the dark disc that it needs on pictures. */
  noBackground?: boolean;
  /** Beside a mark that tells what is selected, which it mustn't look like. */
  quiet?: boolean;
}

/** Tells that the user owns a card, and nothing where they don't. */
export function CollectionIconBasic({ cardId, size = 22, noBackground, quiet }: MarkProps) {
  const { t } = useTranslation();
  // Tests for the record itself, not its total. Both hooks run before this return, which keeps
  // their order the same in each render.
  if (!useOwned(cardId)) return null;
  const label = t('components.collectionIcon.inCollection');
  if (noBackground)
    return (
      <MaterialDesignIcons
        name={quiet ? 'check' : 'check-circle'}
        size={size}
        color={quiet ? 'var(--subtle-text)' : 'var(--success-text)'}
        accessibilityLabel={label}
      />
    );
  // The wrapper carries the label here, so the icon inside gets none. `quiet` has no effect on
  // this variant.
  return (
    <span role="img" aria-label={label} className={styles.disc}>
      <MaterialDesignIcons name="check-circle" size={size} color="var(--success)" />
    </span>
  );
}
