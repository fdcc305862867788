/*
 * Lets the user put together a showcase from the cards in their public lists. Data runs one way:
 * the public lists give cards, the cards give cells, the search narrows the cells, and what is
 * left is cut into rows for the virtualised list. The draft belongs to the parent: a tap builds a
 * new array and hands it to `onChange`, and the strip and the numbers on the cells follow once it
 * comes back as a prop. Search text and tab are kept here and affect only what is offered, not
 * what is already chosen.
 */
import { useMemo, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { useWidth } from '@app/components/ui/scroll/useWidth';
import { SearchBar } from '@app/components/ui/SearchBar';
import { useHeardCount } from '@app/components/ui/SearchBar/useHeard';
import { SegmentedControl } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { useItems } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { getVariantShortLabel } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import {
  filterShowcaseCells,
  isPublicList,
  isSameCard,
  SHOWCASE_MAX,
  showcaseCells,
  type ShowcaseCell,
} from '@app/lib/social/showcase';
import { useListIndex, useListsCards } from '@app/lib/userData/hooks';
import type { ShowcaseItem } from '@app/services/social';
import { layout } from '@app/theme';
import styles from './edit.module.css';
import { Picker } from './Picker';

const GAP = 8;
/**
 * The width a cell should have at least. It gives way to LEAST_COLUMNS: on a narrow page four
 * columns are kept and the cells get smaller.
 */
const CELL_WIDTH = 76;
const LEAST_COLUMNS = 4;
const ALL = 'all';

interface Props {
  draft: readonly ShowcaseItem[];
  onChange: (draft: readonly ShowcaseItem[]) => void;
}

export function ShowcasePicker({ draft, onChange }: Props) {
  const { t } = useTranslation();
  const { ids: listIds, byId } = useListIndex();
  const lists = useMemo(() => listIds.filter((id) => isPublicList(byId.get(id))), [listIds, byId]);
  const [search, setSearch] = useState('');
  // Holds a list's id or ALL. It isn't reset when the list drops out, so if the list becomes
  // public again, its tab is selected again.
  const [chosenTab, setTab] = useState(ALL);
  // The chosen list may have been made private since.
  const tab = lists.includes(chosenTab) ? chosenTab : ALL;
  // ALL means all public lists, not all of the user's lists.
  const cards = useListsCards(tab === ALL ? lists : [tab]);
  const cells = useMemo(() => showcaseCells(cards), [cards]);
  // The draft's items are asked for along with those of the cells, because a chosen card needn't
  // be in the list of the current tab and the strip above still needs its picture. The Set drops
  // repeated ids, such as those of one item in two variants.
  const { rows: items, loading } = useItems(
    useMemo(() => [...new Set([...draft, ...cells].map(({ itemId }) => String(itemId)))], [draft, cells]),
  );
  // The search needs the loaded items as well as the cells. The grid below reads the item of each
  // found cell with `!`, so a cell whose item isn't loaded must not come through this filter.
  const found = useMemo(() => filterShowcaseCells(cells, items, search), [cells, items, search]);

  const page = useRef<HTMLDivElement>(null);
  // What is left for the cells once the gutter on both sides is taken off.
  const room = useWidth(page) - 2 * layout.gutter;
  // A row of n cells has only n - 1 gaps, so one GAP is added to the room before dividing. A room
  // of 412 gives 420 / 84 = 5 columns, and 5 × 76 + 4 × 8 is just 412. A room of 300 gives 3,
  // which is raised to 4. The minimum also keeps `columns` above zero while the width is still
  // unknown; the code below divides by it.
  const columns = Math.max(LEAST_COLUMNS, Math.floor((room + GAP) / (CELL_WIDTH + GAP)));
  // The list is virtualised by row, so the cells are grouped first: 11 cells in 4 columns make
  // rows of 4, 4 and 3. No row is ever empty, which the `first!` in `keyExtractor` relies on.
  const rows = useMemo(
    () =>
      Array.from({ length: Math.ceil(found.length / columns) }, (_, row) =>
        found.slice(row * columns, (row + 1) * columns),
      ),
    [found, columns],
  );

  // Takes the card out if it is in the draft, and otherwise adds it at the end, so the order of
  // taps becomes the order of the showcase.
  function toggle({ itemId, variant }: ShowcaseCell) {
    // A cell without a variant has a blank one, whereas a showcase item has null. The grid makes
    // the same conversion when it looks up a cell's place; both must agree, or a chosen card
    // wouldn't be recognised.
    const card = { itemId, variant: variant || null };
    const others = draft.filter((item) => !isSameCard(item, card));
    // A shorter array means that the card was in the draft. This is tested before the limit, so
    // that a full showcase can still be reduced; adding to a full one changes nothing and shows a
    // notice.
    if (others.length < draft.length) onChange(others);
    else if (draft.length < SHOWCASE_MAX) onChange([...draft, card]);
    else notify({ messageKey: 'toasts:social.showcaseFull' });
  }

  // `loading` alone would also be true while only items of the draft are on their way. Results
  // count as awaited only if a cell's own item is missing; until then no count is given out, and
  // an empty grid shows placeholders instead of "no match".
  const isAwaited = loading && cells.some(({ itemId }) => !items.has(String(itemId)));
  useHeardCount({
    query: search,
    count: isAwaited ? undefined : found.length,
    label: t('components.cardsFlatlist.cardsCountCards'),
    none: t('screens:ownProfile.showcaseNoMatch'),
  });
  // The row height follows from the cell width at a ratio of 1.4: a room of 412 with 5 columns
  // gives cells of 76 and rows of 76 × 1.4 + 8 = 114.4. A new number of columns changes all
  // heights, so it is also the `rowsKey`. The tabs are shifted by one against `lists`: `indexOf`
  // gives -1 for ALL and so selects segment 0, and in the other direction `lists[-1]` is undefined
  // and falls back to ALL.
  return (
    <div ref={page} className={styles.page} style={{ '--columns': columns } as CSSProperties}>
      <Picker
        header={
          <>
            <CustomText as="p" className={styles.subtle}>
              {t('screens:ownProfile.showcaseHint', { max: SHOWCASE_MAX })}
            </CustomText>
            {draft.length > 0 && (
              <div className={styles.strip}>
                {draft.map((card) => (
                  <Chosen
                    key={`${card.itemId}-${card.variant ?? ''}`}
                    item={items.get(String(card.itemId))}
                    onPress={() => onChange(draft.filter((item) => !isSameCard(item, card)))}
                  />
                ))}
              </div>
            )}
            {lists.length > 0 && (
              <SearchBar
                value={search}
                onChangeText={setSearch}
                placeholder={t('screens:ownProfile.showcaseSearch')}
              />
            )}
            {lists.length > 1 && (
              <div className={styles.strip}>
                <SegmentedControl
                  role="tab"
                  className={styles.tabs}
                  fill="var(--primary-fill)"
                  onFill="var(--on-primary)"
                  segments={[
                    { key: ALL, label: t('screens:ownProfile.showcaseAllLists') },
                    ...lists.map((id) => ({ key: id, label: byId.get(id)!.name })),
                  ]}
                  selectedIndex={lists.indexOf(tab) + 1}
                  onSelect={(index) => setTab(lists[index - 1] ?? ALL)}
                />
              </div>
            )}
          </>
        }
        data={rows}
        rowsKey={String(columns)}
        keyExtractor={([first]) => `${first!.itemId}-${first!.variant}`}
        rowHeight={((room - GAP * (columns - 1)) / columns) * 1.4 + GAP}
        renderItem={(row) => (
          <div className={styles.cells}>
            {row.map((cell) => (
              <Cell
                key={`${cell.itemId}-${cell.variant}`}
                cell={cell}
                item={items.get(String(cell.itemId))!}
                place={draft.findIndex((item) =>
                  isSameCard(item, { itemId: cell.itemId, variant: cell.variant || null }),
                )}
                onPress={() => toggle(cell)}
              />
            ))}
          </div>
        )}
        empty={
          isAwaited ? (
            <Placeholders columns={columns} />
          ) : (
            <Nothing>
              {lists.length === 0
                ? t('screens:ownProfile.showcaseNoPublic')
                : cells.length > 0
                  ? t('screens:ownProfile.showcaseNoMatch')
                  : t('components.listsList.noCards')}
            </Nothing>
          )
        }
      />
    </div>
  );
}

const Nothing = ({ children }: { children: ReactNode }) => (
  <CustomText as="p" className={styles.nothing}>
    {children}
  </CustomText>
);

/**
 * Uses the same number of columns and the same cell styles as the real rows, so that the grid
 * keeps its shape when the cards arrive.
 */
const Placeholders = ({ columns }: { columns: number }) => (
  <SkeletonGroup>
    {Array.from({ length: 3 }, (_, row) => (
      <div key={row} className={styles.cells}>
        {Array.from({ length: columns }, (_, column) => (
          <SkeletonBar
            key={column}
            width="100%"
            height="auto"
            radius={SKELETON_RADIUS.media}
            className={styles.card}
          />
        ))}
      </div>
    ))}
  </SkeletonGroup>
);

/** A tap takes the card out again. */
function Chosen({ item, onPress }: { item: CatalogItem | undefined; onPress: () => void }) {
  // The item may not be loaded yet. The card then has no picture and a label without a name, but
  // it can still be removed, as `onPress` works from the draft's card and not from the item.
  const { t } = useTranslation();
  const picture = imageUrl(item, 'thumb');
  return (
    <Pressable
      accessibilityLabel={t('screens:ownProfile.showcaseRemove', { name: item?.name ?? '' })}
      className={styles.chosen}
      onPress={onPress}
    >
      {picture && <CachedImage uri={picture} fit="cover" />}
      <span className={styles.remove}>
        <MaterialDesignIcons name="close" size={12} />
      </span>
    </Pressable>
  );
}

interface CellProps {
  cell: ShowcaseCell;
  /**
   * Required here, unlike in `Chosen`: a cell is drawn only for a card that came through the
   * search.
   */
  item: CatalogItem;
  /** The card's index among the chosen ones; -1 if it isn't chosen. */
  place: number;
  onPress: () => void;
}

/**
 * `place` is compared with 0 and not tested for truthiness, since the first chosen card has index
 * 0. The number shown counts from 1, so that card is marked 1; when it is taken out, the others
 * move up by one.
 */
function Cell({ cell: { variant, showVariant }, item, place, onPress }: CellProps) {
  // Null when the cell doesn't ask for its variant to be shown. The caption is then left out, and
  // `filter(Boolean)` drops it from the spoken label, which becomes the bare name without a
  // trailing comma.
  const printing = showVariant ? getVariantShortLabel(variant) : null;
  const picture = imageUrl(item, 'thumb');
  return (
    <Pressable
      role="checkbox"
      aria-checked={place >= 0}
      accessibilityLabel={[item.name, printing].filter(Boolean).join(', ')}
      className={styles.cell}
      onPress={onPress}
    >
      <span className={styles.card}>
        {picture && <CachedImage uri={picture} fit="cover" />}
        {place >= 0 && <span className={styles.place}>{place + 1}</span>}
      </span>
      {printing && (
        <CustomText variant="caption" numberOfLines={1}>
          {printing}
        </CustomText>
      )}
    </Pressable>
  );
}
