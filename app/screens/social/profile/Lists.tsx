/** A collector's public lists, and the watchlists that friends can see. */
import type { ReactNode } from 'react';
import { ListImage } from '@app/components/lists/ListImage';
import { listName } from '@app/components/social/names';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { SKELETON_RADIUS, SkeletonBar, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import type { PublicListSummary, SocialWatchlist } from '@app/services/social';
import styles from './Profile.module.css';

/**
 * In pixels. The watchlist tile and the skeleton use both sides, ListImage gets the width alone.
 * Changing it here keeps the rows and their placeholders the same size.
 */
const PICTURE = { width: 60, height: 40 };

interface BlockProps {
  title: string;
  children: ReactNode;
}

/**
 * The titled section that both kinds of lists share, so their headings look alike.
 */
const Block = ({ title, children }: BlockProps) => (
  <section>
    <CustomText as="h3" className={styles.title}>
      {title}
    </CustomText>
    {children}
  </section>
);

interface RowProps {
  picture: ReactNode;
  name: string;
  /** Whether the name is a placeholder, for a list whose own name is hidden or missing. */
  isSubtle: boolean;
  /**
   * The line under the name, already translated, such as the number of cards.
   */
  contents: string;
  onPress: () => void;
}

/**
 * One line for either kind of list; the callers differ in picture, texts and action. The label
 * joins both texts, so a screen reader says "Name, contents" as one phrase. data-hidden becomes
 * undefined rather than false, because React would write a false data attribute into the page as
 * "false", and a style that tests for its presence would match.
 */
const Row = ({ picture, name, isSubtle, contents, onPress }: RowProps) => (
  <Pressable accessibilityLabel={`${name}, ${contents}`} className={styles.list} onPress={onPress}>
    {picture}
    <span className={styles.listTexts}>
      <CustomText
        dir="auto"
        numberOfLines={1}
        className={styles.listName}
        data-hidden={isSubtle || undefined}
      >
        {name}
      </CustomText>
      <CustomText variant="bodySmall" numberOfLines={1} className={styles.subtle}>
        {contents}
      </CustomText>
    </span>
  </Pressable>
);

interface ListsProps {
  lists: readonly PublicListSummary[];
  /**
   * Gets the whole summary, not just its id, so the caller can use its other fields without
   * looking the list up.
   */
  onPress: (list: PublicListSummary) => void;
}

/**
 * Keeps its title when there are no lists and says so in a line below it. The rows keep the order
 * of the array, and a list without a usable name gets the "untitled" text.
 */
export function PublicListRows({ lists, onPress }: ListsProps) {
  const { t } = useTranslation();
  return (
    <Block title={t('screens:profile.publicLists')}>
      {lists.length === 0 && (
        <CustomText as="p" className={styles.subtle}>
          {t('screens:profile.noLists')}
        </CustomText>
      )}
      {lists.map((list) => (
        <Row
          key={list.id}
          picture={<ListImage imageUrl={list.image} size={PICTURE.width} />}
          name={listName(list) ?? t('screens:profile.untitledList')}
          isSubtle={list.textHidden}
          contents={t('screens:profile.listCards', { count: list.cardCount })}
          onPress={() => onPress(list)}
        />
      ))}
    </Block>
  );
}

interface WatchlistsProps {
  watchlists: readonly SocialWatchlist[];
  onPress: (watchlist: SocialWatchlist) => void;
}

/**
 * Has no line for the empty case: with no watchlists just the title is drawn. The picture is a
 * star on a tile of the size of PICTURE, since no image is read from a watchlist here.
 */
export function ProfileWatchlistRows({ watchlists, onPress }: WatchlistsProps) {
  const { t } = useTranslation();
  return (
    <Block title={t('screens:profile.watchlists')}>
      {watchlists.map((watchlist) => {
        // Read once for two uses: the row shows it or the "untitled" text, and its absence marks
        // the row as subtle.
        const name = listName(watchlist);
        return (
          <Row
            key={watchlist.id}
            picture={
              <span className={styles.watchlistPicture} style={PICTURE}>
                <MaterialDesignIcons name="star-outline" />
              </span>
            }
            name={name ?? t('screens:publicWatchlist.untitled')}
            isSubtle={!name}
            contents={t('screens:profile.watchlistCards', { count: watchlist.itemCount })}
            onPress={() => onPress(watchlist)}
          />
        );
      })}
    </Block>
  );
}

/**
 * Three placeholder rows under a title bar. They take the class names and the picture size of the
 * real rows, so the page moves little when the lists arrive; a change to the layout of Row belongs
 * here too. The index can serve as key because these rows never change order.
 */
export const PublicListRowsSkeleton = () => (
  <div>
    <SkeletonLine className={styles.title} width={110} />
    {Array.from({ length: 3 }, (_, row) => (
      <div key={row} className={styles.list}>
        <SkeletonBar {...PICTURE} radius={SKELETON_RADIUS.media} />
        <span className={styles.listTexts}>
          <SkeletonLine className={styles.listName} width="60%" />
          <SkeletonLine variant="bodySmall" width="25%" />
        </span>
      </div>
    ))}
  </div>
);
