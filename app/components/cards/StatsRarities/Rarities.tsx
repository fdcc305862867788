/*
 * Shows the rarities as cells with a symbol and a count, split into rows by estimated width.
 * Window width and text scale are subscribed to, so a change of either splits the rows anew. A tap
 * turns a rarity into a filter and hands it to setFilter, while the component remembers which
 * filter object it made. The mark on a cell lasts as long as that same object comes back as the
 * filter prop.
 */
import { useState, useSyncExternalStore } from 'react';
import { textScale } from '@platform/textScale';
import { windowSize } from '@platform/windowSize';
import { CachedImage } from '@app/components/ui/CachedImage';
import { Pressable } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { CustomText } from '@app/components/ui/Text';
import { getRarityDisplayLabel, type RarityBucket } from '@app/lib/catalog/rarity';
import { regionCategory } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { useAppState } from '@app/store/useAppState';
import type { CollectedStats } from './counts';
import { countA11y, countText } from './countTexts';
import { filterOfRarity, rarityOfFilter } from './rarityFilter';
import { estimateRarityCellWidth, splitRarityRows } from './rows';
import styles from './StatsRarities.module.css';
import type { StatsRaritiesProps } from './types';

const SYMBOL = 16;
/** The header's margins and padding beside the rows. */
const BESIDE_ROWS = 56;

/**
 * Without setFilter the cells are plain images that can't be pressed.
 */
interface Props extends Pick<StatsRaritiesProps, 'filter' | 'setFilter'> {
  rarities: readonly RarityBucket[];
  stats: CollectedStats;
  hideTotals: boolean;
}

/**
 * Returns a number, not the size object: useSyncExternalStore compares snapshots by identity, and
 * equal numbers cause no render.
 */
const windowWidth = () => windowSize.current.width;
const currentTextScale = () => textScale.current;

/** A cell for each rarity. Tapped, it limits the list to its cards; tapped again, it shows all. */
export function Rarities({ rarities, stats, hideTotals, filter, setFilter }: Props) {
  const category = useAppState(({ listReducer }) => regionCategory(listReducer.region));
  const width = useSyncExternalStore(windowSize.watch, windowWidth);
  const scale = useSyncExternalStore(textScale.watch, currentTextScale);
  // A filter that was chosen elsewhere stands for more than one cell could say.
  const [marked, mark] = useState(() => ({ filter, rarity: rarityOfFilter(filter) }));
  // Compared by identity, so a parent that copies the filter loses the mark. After a change from
  // elsewhere no cell is selected, and the next tap sets a rarity instead of clearing one.
  const selected = marked.filter === filter ? marked.rarity : null;

  const toggle = (rarity: string) => {
    const next = rarity === selected ? {} : filterOfRarity(rarity);
    // Has to hold the very object that goes to setFilter, or the comparison above would fail on
    // the next render.
    mark({ filter: next, rarity: rarity === selected ? null : rarity });
    setFilter?.(next);
  };

  const cells = rarities.map(({ id, label, labelJp, image, imageScale }) => {
    // Each rarity must have its counts in the stats, as neither is checked here.
    const total = stats.rarityCountsTotal[id]!;
    const collected = hideTotals ? null : stats.rarityCountsCollected[id]!;
    const cell = {
      id,
      label: getRarityDisplayLabel(category, label, labelJp),
      image,
      size: SYMBOL * imageScale,
      total,
      collected,
    };
    // Measured from the same text that the cell shows, so hiding totals also makes for narrower
    // cells. The width serves both the split and the cell's minimum size.
    return { ...cell, width: estimateRarityCellWidth(countText(total, collected), cell.size, scale) };
  });
  // Gives the number of cells in each row. A window of 400 leaves 344 for them.
  const sizes = splitRarityRows(
    cells.map((cell) => cell.width),
    width - BESIDE_ROWS,
  );
  return sizes.map((size, row) => {
    // The row starts after the cells of the rows before it: with sizes 4 and 3, the second row
    // takes cells 4 to 6.
    const start = sizes.slice(0, row).reduce((sum, before) => sum + before, 0);
    return (
      <div key={row} className={styles.row}>
        {cells.slice(start, start + size).map((cell) => (
          <RarityCell
            key={cell.id}
            {...cell}
            isSelected={cell.id === selected}
            onPress={setFilter && (() => toggle(cell.id))}
          />
        ))}
      </div>
    );
  });
}

interface CellProps {
  label: string;
  image: string;
  size: number;
  total: number;
  collected: number | null;
  width: number;
  isSelected: boolean;
  onPress?: () => void;
}

/**
 * Draws the same content as a button or, without onPress, as a labelled image.
 */
function RarityCell({ label, image, size, total, collected, width, isSelected, onPress }: CellProps) {
  const { t } = useTranslation();
  // A long press shows the rarity's name, which the cell itself doesn't write out. The hook is
  // called before the early return so that it runs either way.
  const longPress = useLongPress(onPress && (() => notify(label, 'info')));
  const spoken = countA11y(t, label, total, collected);
  // A cell is marked complete when collected equals total; a null for hidden totals never does.
  const content = (
    <>
      <span className={styles.symbol}>
        <CachedImage uri={image} width={size} height={size} />
      </span>
      <CustomText tabular dir="ltr" data-complete={collected === total || undefined} className={styles.count}>
        {countText(total, collected)}
      </CustomText>
    </>
  );
  if (!onPress)
    return (
      <div role="img" aria-label={spoken} className={styles.cell} style={{ minInlineSize: width }}>
        {content}
      </div>
    );
  return (
    <Pressable
      {...longPress}
      accessibilityLabel={spoken}
      aria-description={t('components.statsRarities.filterHint')}
      aria-pressed={isSelected}
      onPress={onPress}
      className={styles.cell}
      style={{ minInlineSize: width }}
    >
      {content}
    </Pressable>
  );
}
