/*
 * Draws the panel of earlier search terms, with a button to clear them all and, in each row, one
 * button to search again and one to remove the term. It keeps no state: the caller filters the
 * terms, works out the height and carries out each action. A removed term disappears only when the
 * caller passes a new list.
 */
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { keepsFocus } from '@app/components/ui/TextField/keepsFocus';
import { useTranslation } from '@app/lib/i18n';
import styles from './SearchHistoryPanel.module.css';

interface Props {
  /**
   * The terms are used as React keys, so they must be unique.
   */
  terms: readonly string[];
  /**
   * In pixels, as React adds that unit to a plain number in a style.
   */
  maxHeight: number;
  onSelect: (term: string) => void;
  onRemove: (term: string) => void;
  onClear: () => void;
}

/** Drops down from the search field while that is typed into. */
export function SearchHistoryPanel({ terms, maxHeight, onSelect, onRemove, onClear }: Props) {
  const { t } = useTranslation();
  // No match means no panel at all, so neither an empty frame nor the clear button is left under
  // the field.
  if (!terms.length) return null;
  // keepsFocus is spread on the section so that it covers the header as well as the rows.
  // Selecting and removing are sibling buttons because buttons can't be nested, and each label
  // names its term so that the rows can be told apart when read aloud.
  return (
    <section
      {...keepsFocus}
      aria-label={t('screens:search.history.title')}
      className={styles.panel}
      style={{ maxBlockSize: maxHeight }}
      data-testid="search-history"
    >
      <div className={styles.header}>
        <CustomText as="h2" numberOfLines={1} className={styles.title}>
          {t('screens:search.history.title')}
        </CustomText>
        <Pressable
          accessibilityLabel={t('screens:search.history.clearA11y')}
          onPress={onClear}
          className={styles.clear}
        >
          {t('screens:search.history.clear')}
        </Pressable>
      </div>
      <ul className={styles.terms}>
        {terms.map((term) => (
          <li key={term} className={styles.row}>
            <Pressable
              accessibilityLabel={t('screens:search.history.searchFor', { term })}
              onPress={() => onSelect(term)}
              className={styles.term}
            >
              <MaterialDesignIcons name="history" size={18} />
              <CustomText dir="auto" numberOfLines={1}>
                {term}
              </CustomText>
            </Pressable>
            <Pressable
              accessibilityLabel={t('screens:search.history.remove', { term })}
              onPress={() => onRemove(term)}
              className={styles.remove}
            >
              <MaterialDesignIcons name="close" size={18} />
            </Pressable>
          </li>
        ))}
      </ul>
    </section>
  );
}
