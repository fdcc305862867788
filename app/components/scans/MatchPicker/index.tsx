/*
 * Turns a typed text and a region into a list of card ids, and asks for row data by the stretch of
 * the list that is in sight. Text and region are state of the inner picker; both feed the search,
 * whose ids go to the row loader and to the list. Picks and removals are reported to the owner,
 * which also keeps the counts of added cards. One view serves both modes: the mode changes the
 * titles, the search filter, and whether rows show counts.
 */
import { useEffect, useState } from 'react';
import { CategoryDownloadGate } from '@app/components/catalog/CategoryDownloadGate';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Layer } from '@app/components/ui/layer';
import { Pressable } from '@app/components/ui/Pressable';
import { FlatList } from '@app/components/ui/scroll';
import { SearchBar } from '@app/components/ui/SearchBar';
import { useHeardCount } from '@app/components/ui/SearchBar/useHeard';
import { CustomText } from '@app/components/ui/Text';
import { useListRows, useSearch, windowIds } from '@app/lib/catalog/hooks';
import { REGION_CODE, regionLabelKey } from '@app/lib/catalog/regionLabels';
import { isRegion, regionCategory, REGIONS, type Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { ForceDark } from '@app/theme';
import { CurrentCard, ResultRow, type PickedCard } from './cards';
import { EmptyResults } from './EmptyResults';
import styles from './MatchPicker.module.css';

const ROW_HEIGHT = 60;

/** The first rows, until the list says which ones are in sight. */
const FIRST_SIGHT = { first: 0, last: 20 };

const SINGLE_CARDS = 1;

/**
 * A removal needs no id, since it is about the current card, of which there is at most one.
 */
export type PickResult = { kind: 'pick'; cardId: string } | { kind: 'remove' };

interface PickerProps {
  /** "add" takes one card after the other; "match" chooses the right one, in place of another. */
  mode?: 'add' | 'match';
  /**
   * Null or left out, no current card shows and nothing can be removed.
   */
  current?: PickedCard | null;
  /**
   * Read only when the picker begins; a later change has no effect. The same holds for the initial
   * query.
   */
  initialRegion?: string;
  initialQuery?: string;
  /** How often each card was added since the picker opened. */
  addedCounts?: ReadonlyMap<string, number>;
  /**
   * Called by the button in the header and by dismissing the layer alike.
   */
  onClose: () => void;
  /** The picker stays open; its owner closes it. */
  onResult: (result: PickResult) => void;
  onOpenCard: (cardId: string) => void;
}

/** Finds a card by its name or number, for those that the camera can't name. */
export const MatchPickerModal = ({ visible, ...picker }: PickerProps & { visible: boolean }) => {
  const { t } = useTranslation();
  // A mode that is left out counts as "match" here, in step with the default of the inner picker.
  const title = t(picker.mode === 'add' ? 'screens:scanner.addCards.title' : 'screens:centering.match.title');
  return (
    <Layer
      visible={visible}
      onDismiss={picker.onClose}
      role="dialog"
      aria-label={title}
      className={styles.layer}
    >
      <div data-scheme="dark" className={styles.page}>
        <ForceDark>
          <Picker {...picker} title={title} />
        </ForceDark>
      </div>
    </Layer>
  );
};

/**
 * One shared map instead of a new one for each render; its sum is 0, so the header shows no count.
 */
const NONE_ADDED: ReadonlyMap<string, number> = new Map();

/** Begins anew each time the picker opens. */
function Picker({
  mode = 'match',
  title,
  current,
  initialRegion,
  initialQuery = '',
  addedCounts = NONE_ADDED,
  onClose,
  onResult,
  onOpenCard,
}: PickerProps & { title: string }) {
  const { t } = useTranslation();
  const isAdding = mode === 'add';
  // Spaces at the start are dropped while typing, but those inside and at the end stay, so that a
  // next word can follow. A text of spaces alone counts as blank.
  const [text, setText] = useState(initialQuery);
  // A missing or unknown region falls back to 'en'.
  const [region, setRegion] = useState<Region>(isRegion(initialRegion) ? initialRegion : 'en');
  // Goes through the regions in a circle. With three of them, index 1 gives 2, and index 2 gives
  // (2 + 1) % 3 = 0, the first again. The remainder stays inside the list, which is why the value
  // is taken as present.
  const nextRegion = REGIONS[(REGIONS.indexOf(region) + 1) % REGIONS.length]!;
  // The search and the download gate around the results must use the same category, so both take
  // it from here.
  const categoryId = regionCategory(region);
  // Only adding narrows the search to one product type; matching passes no type.
  const { ids, loading } = useSearch(text, { categoryId, productType: isAdding ? SINGLE_CARDS : undefined });
  const { rows, requestRows } = useListRows(ids, { withKeys: false });
  // Asks for the top rows of each new id list without waiting for the list's first report.
  // Scrolling then asks for further stretches through the same function.
  useEffect(() => requestRows(windowIds(ids, FIRST_SIGHT.first, FIRST_SIGHT.last)), [ids, requestRows]);
  // The search field takes the focus when the picker opens, but not when the user comes back from a card.
  const [wasAway, setWasAway] = useState(false);
  // The current card and the results both open through here, so the mark is set on each way out to
  // a card.
  const openCard = (cardId: string) => {
    setWasAway(true);
    onOpenCard(cardId);
  };
  // The count is undefined while loading, so the number of an unfinished search isn't passed on as
  // a result.
  useHeardCount({
    query: text,
    count: loading ? undefined : ids.length,
    label: t('components.cardsFlatlist.cardsCountCards'),
    none: t('screens:centering.match.noResults'),
  });
  // Counts copies, not different cards: one card added twice and another added once give 3.
  const added = [...addedCounts.values()].reduce((sum, count) => sum + count, 0);

  return (
    <>
      <header className={styles.header}>
        <div className={styles.titles}>
          <CustomText as="h2" variant="title" numberOfLines={1}>
            {title}
          </CustomText>
          {added > 0 && (
            <CustomText variant="caption">{t('screens:scanner.binderAdded', { count: added })}</CustomText>
          )}
        </div>
        <Button onPress={onClose}>{t(isAdding ? 'buttons.done' : 'screens:centering.cancel')}</Button>
      </header>
      <div className={styles.search}>
        <SearchBar
          value={text}
          onChangeText={(typed) => setText(typed.trimStart())}
          placeholder={t('screens:centering.match.searchPlaceholder')}
          autoFocus={!wasAway}
          className={styles.field}
        />
        <Pressable
          accessibilityLabel={t('components.regionSelector.a11yLabel', { region: t(regionLabelKey(region)) })}
          className={styles.region}
          onPress={() => setRegion(nextRegion)}
        >
          <MaterialDesignIcons name="earth" size={18} />
          {REGION_CODE[region]}
        </Pressable>
      </div>
      {current && (
        <CurrentCard card={current} onRemove={() => onResult({ kind: 'remove' })} onOpen={openCard} />
      )}
      <CategoryDownloadGate categoryId={categoryId}>
        <FlatList
          key={region}
          data={ids}
          keyExtractor={(id) => id}
          rowHeight={ROW_HEIGHT}
          disableHideOnScroll
          className={styles.list}
          onRowsSeen={(first, last) => requestRows(windowIds(ids, first, last))}
          renderItem={(id) => (
            <ResultRow
              item={rows.get(id)}
              added={isAdding ? (addedCounts.get(id) ?? 0) : undefined}
              onPick={() => onResult({ kind: 'pick', cardId: id })}
              onOpen={() => openCard(id)}
            />
          )}
          empty={
            <EmptyResults
              isAdding={isAdding}
              state={text.trim() === '' ? 'blank' : loading ? 'searching' : 'nothing'}
              nextRegion={nextRegion}
              onSearchThere={() => setRegion(nextRegion)}
            />
          }
        />
      </CategoryDownloadGate>
    </>
  );
}
