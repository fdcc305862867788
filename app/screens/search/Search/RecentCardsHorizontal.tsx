/*
 * Shows the recently viewed cards as a strip whose entries can be opened, removed by a long press,
 * or cleared together after a confirmation. Two lists are in play: ids is the present history from
 * the store, while drawn may still hold cards that were just removed. Rows are loaded for drawn,
 * and an entry missing from ids is marked as gone so that it can fade. Removing and clearing only
 * dispatch; the change comes back through the store.
 */
import { useState } from 'react';
import { useNavigation, type NavigationProp } from '@react-navigation/core';
import { clearRecentViewedCards, popRecentViewedCard } from '@app/actions/collectionActions';
import { CachedImage } from '@app/components/ui/CachedImage';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { Pressable } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { SkeletonBar, SkeletonLine, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { BrowseTitle } from './BrowseTitle';
import { isRemoval } from './isRemoval';
import styles from './RecentCards.module.css';

type Ids = readonly string[];
/**
 * One shared array, because useLeaving compares by reference. A new empty array in each render
 * would look like a change each time and set state without end.
 */
const NO_IDS: Ids = [];

/** Removed cards stay rendered while they fade out and the others close the gap. */
function useLeaving(ids: Ids): Ids {
  const [seen, setSeen] = useState({ ids, drawn: ids });
  // Setting state during render makes React start again before the children are drawn, so no
  // outdated strip appears. After a removal the old drawn list is kept: [a, b, c] stays while ids
  // becomes [a, c] and then [c]. Any other change takes over the new ids, and the faded cards go.
  if (seen.ids !== ids) setSeen({ ids, drawn: isRemoval(seen.ids, ids) ? seen.drawn : ids });
  return seen.drawn;
}

/** The cards that the user opened last, of every region. */
export function RecentCardsHorizontal() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const ids = useAppState(({ listReducer }) => listReducer.recentViewedCards) ?? NO_IDS;
  const drawn = useLeaving(ids);
  const { rows, loading } = useItems(drawn);
  const [everLoaded, setEverLoaded] = useState(false);
  // Set once and never reset. Placeholders thus belong to the first load; when a later load lacks
  // a row, that place stays empty instead of flashing a placeholder.
  if (!loading && !everLoaded) setEverLoaded(true);
  const { navigate } = useNavigation<NavigationProp<ReactNavigation.RootParamList>>();
  const { confirm, dialog } = useConfirmDialog();

  const askToClear = () =>
    confirm({
      title: t('components.recentCardsList.clearHistory'),
      confirmText: t('components.recentCardsList.yesClear'),
      onConfirm: () => dispatch(clearRecentViewedCards()),
    });

  // The dialog stands outside the condition because confirming empties ids and removes the
  // section. A pressed card passes its position in ids, not in drawn: with b fading out of [a, b,
  // c], c has index 1.
  return (
    <>
      {ids.length > 0 && (
        <section>
          <h2 className={styles.header}>
            <Pressable aria-description={t('components.recentCardsList.clearHint')} onPress={askToClear}>
              <BrowseTitle as="span" icon="history">
                {t('components.recentCardsList.recentlyViewed')}
              </BrowseTitle>
            </Pressable>
          </h2>
          <ul className={styles.strip}>
            {drawn.map((id) => (
              <li key={id} className={styles.place} data-gone={ids.includes(id) ? undefined : ''}>
                <RecentCard
                  item={rows.get(id)}
                  pending={!everLoaded}
                  onPress={() => navigate('Card', { itemId: id, index: ids.indexOf(id), ids })}
                  onRemove={() => dispatch(popRecentViewedCard(id))}
                />
              </li>
            ))}
          </ul>
        </section>
      )}
      {dialog}
    </>
  );
}

interface CardProps {
  item: CatalogItem | undefined;
  pending: boolean;
  onPress: () => void;
  onRemove: () => void;
}

function RecentCard({ item, pending, onPress, onRemove }: CardProps) {
  const { t } = useTranslation();
  // Called before the early return so that the order of hooks is the same with and without an
  // item.
  const longPress = useLongPress(onRemove);
  // When pending is false the result is false, which React renders as nothing.
  if (!item) return pending && <Placeholder />;
  const { name, setName } = item;
  return (
    <Pressable
      {...longPress}
      accessibilityLabel={[name, setName].filter(Boolean).join(', ')}
      aria-description={t('components.recentCardsList.removeHint')}
      onPress={onPress}
      className={styles.card}
    >
      <CachedImage uri={imageUrl(item, 'thumb')} className={styles.picture} />
      <CustomText dir="auto" numberOfLines={1} className={styles.name}>
        {name}
      </CustomText>
      <CustomText dir="auto" numberOfLines={1} className={styles.set}>
        {setName}
      </CustomText>
    </Pressable>
  );
}

/**
 * Uses the real card's classes, so the strip keeps its layout when the rows come in.
 */
const Placeholder = () => (
  <div className={styles.card}>
    <SkeletonBar width={62} height={87} radius={SKELETON_RADIUS.media} />
    <SkeletonLine className={styles.name} width={52} />
    <SkeletonLine className={styles.set} width={40} />
  </div>
);
