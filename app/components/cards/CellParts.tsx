/** The common parts of rows and tiles, besides the picture. */
import { CELL_ICON } from '@app/components/cards/CardList/cardGridLayout';
import { CustomText } from '@app/components/ui/Text';
import { CATEGORY_REGION } from '@app/lib/catalog/regions';
import { CardHoldings } from './CardHoldings';
import styles from './cells.module.css';
import { holdingsShowPrinting, type Holdings } from './holdings';
import { CollectionIcon, CollectionIconBasic } from './icons/CollectionIcon';
import { WatchlistIcon } from './icons/WatchlistIcon';
import type { MetaParts } from './metaLine';
import type { DetailedCellProps } from './types';
import { useIsLoggedIn } from './useIsLoggedIn';
import type { WatchedVersionsInfo } from './useWatchedVersions';
import { WatchedVersions } from './WatchedVersions';

interface NamesProps {
  name: string;
  nameLines?: number;
  meta: MetaParts;
  item: DetailedCellProps['item'];
}

/** Japanese and Chinese share many signs, and write them differently. */
const SCRIPTS = { en: undefined, jp: 'ja', zh: 'zh-Hans' };

/**
 * Until the item is there, or if its region is `en`, no `lang` is set and the surrounding one
 * applies. The number has its own element beside the lead, so it isn't part of the text that is
 * cut to one line, and `ltr` keeps a number like 25/102 in order within right-to-left text.
 */
export const CellNames = ({ name, nameLines = 1, meta, item }: NamesProps) => (
  <div
    aria-hidden
    lang={item ? SCRIPTS[CATEGORY_REGION[item.categoryId]] : undefined}
    className={styles.names}
  >
    <CustomText dir="auto" numberOfLines={nameLines} className={styles.name}>
      {name}
    </CustomText>
    <div className={styles.meta}>
      <CustomText dir="auto" numberOfLines={1}>
        {meta.lead}
      </CustomText>
      {meta.number && <span dir="ltr">{meta.number}</span>}
    </div>
  </div>
);

export function CellIcons(cell: DetailedCellProps) {
  const { card, listId, foreign, hideCollectionButton, hideWatchlistButton } = cell;
  const isLoggedIn = useIsLoggedIn();
  // A missing card can't be added, even where the button is wanted; a logged-in user then gets the
  // plain mark in its place. If the button is hidden instead, the mark appears only in another
  // collector's list, where `foreign` is set even for an item with no copies.
  const canAdd = !hideCollectionButton && !card.missing;
  return (
    <div className={styles.icons}>
      {canAdd && <CollectionIcon cardId={card.id} listId={listId} size={CELL_ICON} />}
      {!canAdd && isLoggedIn && (foreign || !hideCollectionButton) && (
        <span aria-hidden className={styles.mark}>
          <CollectionIconBasic cardId={card.id} size={CELL_ICON} noBackground />
        </span>
      )}
      {!hideWatchlistButton && <WatchlistIcon cardId={card.id} size={CELL_ICON} />}
    </div>
  );
}

interface CopiesProps extends Pick<DetailedCellProps, 'item' | 'currency' | 'isSelectMode'> {
  watched: WatchedVersionsInfo | null;
  holdings: Holdings;
  className?: string;
}

/** The watched versions and the user's copies; nothing where there are neither. */
export function CellCopies({ item, currency, isSelectMode, watched, holdings, className }: CopiesProps) {
  const watchedShow = watched?.showLines === true;
  // Returning null here keeps an empty element with the caller's class out of the cell. If watched
  // versions are shown, the holdings below them are limited to one line; without them no limit is
  // passed.
  if (!watchedShow && holdings.groups.length === 0) return null;
  return (
    <div className={className}>
      {watchedShow && <WatchedVersions info={watched} currency={currency} disabled={isSelectMode} />}
      <CardHoldings
        holdings={holdings}
        showPrinting={holdingsShowPrinting(item)}
        currency={currency}
        maxLines={watchedShow ? 1 : undefined}
      />
    </div>
  );
}
