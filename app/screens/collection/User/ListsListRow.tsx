/*
 * Renders one list as a pressable row with its image, its name, what it holds, an optional notice
 * and its worth. The texts are worked out once at the top and then serve both the visible row and
 * the spoken label, so the two can't drift apart. The list itself is enough to draw the row. The
 * values may arrive later and fill in the price, with a skeleton line in its place until then.
 * Pressing the row opens the list by its id.
 */
import { memo } from 'react';
import { useNavigation } from '@react-navigation/core';
import { splitCounts } from '@app/components/lists/CollectionStats';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { ListImage } from '@app/components/lists/ListImage';
import { SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import type { IndexedList } from '@app/lib/userData/hooks';
import type { ListValueStats } from '@app/lib/userData/joins';
import { useAppState } from '@app/store/useAppState';
import styles from './User.module.css';

interface Props {
  list: IndexedList;
  /**
   * Undefined both while loading and when there is nothing to show; valuesLoading tells the two
   * apart, so that the skeleton doesn't stay forever.
   */
  values: ListValueStats | undefined;
  /** The values are still being loaded. */
  valuesLoading: boolean;
  /** Others don't see its name and description. */
  textHidden: boolean;
}

/**
 * With memo, a new render of the parent reaches this row just when a prop differs by identity, so
 * list and values should keep their objects while unchanged.
 */
export const ListsListRow = memo(function ListsListRow({ list, values, valuesLoading, textHidden }: Props) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const { id, name, description, image, isPrivate, counts } = list;
  const { cards, sealed } = splitCounts(counts, values);
  // A sealed count of 0 leaves false in the array, which the filter drops, so no separator is left
  // dangling: 12 cards and 0 sealed give the card phrase alone, 12 and 3 give both phrases joined
  // by the dot.
  const contents = [
    t('components.listsList.cardCount', { count: cards }),
    sealed > 0 && t('components.listsList.sealedCount', { count: sealed }),
  ]
    .filter(Boolean)
    .join(' · ');
  // Null for a total of 0 as well as for missing values. The label then leaves the price out and
  // the price column stays blank.
  const value = values && values.totalValue > 0 ? formatConvertedPrice(values.totalValue, currency) : null;
  // Either false or the text of the notice, so the same constant decides whether the notice
  // appears and what it says.
  const hidden = textHidden && t('components.listsList.hiddenFromOthers');

  return (
    <Pressable
      accessibilityLabel={[name, contents, isPrivate && t('common.private'), value, description, hidden]
        .filter(Boolean)
        .join(', ')}
      className={styles.list}
      onPress={() => navigation.navigate('CollectionList', { listId: id })}
    >
      <ListImage key={image} imageUrl={image} />
      <span className={styles.listText}>
        <CustomText numberOfLines={2} className={styles.listName}>
          {name}
        </CustomText>
        <span className={styles.contents}>
          {isPrivate && <MaterialDesignIcons name="eye-off-outline" size={14} />}
          <CustomText variant="bodySmall">{contents}</CustomText>
        </span>
        {hidden && (
          <span className={`${styles.contents} ${styles.hidden}`}>
            <MaterialDesignIcons name="alert-circle-outline" size={14} />
            <CustomText variant="bodySmall">{hidden}</CustomText>
          </span>
        )}
        {description && (
          <CustomText variant="caption" numberOfLines={2} className={styles.subtle}>
            {description}
          </CustomText>
        )}
      </span>
      {counts.totalCount > 0 && (
        <span className={styles.listValue}>
          {!values && valuesLoading ? (
            <SkeletonLine />
          ) : (
            <CustomText tabular numberOfLines={1}>
              {value}
            </CustomText>
          )}
        </span>
      )}
    </Pressable>
  );
});
