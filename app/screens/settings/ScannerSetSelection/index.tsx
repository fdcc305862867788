/*
 * Lists every series and set of the current region and stores the one that is tapped as the
 * scanner's filter. Sets from the catalog are grouped into series, and these become flat rows:
 * allRows while the search is empty, foundRows otherwise. The stored filter is parsed into a type
 * and an id, which decide the series that starts open, the row that is marked and the place the
 * list first scrolls to. Series headers report taps back to the screen, which holds the open
 * series, while a pick row dispatches the setting and leaves the screen by itself.
 */
import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { updateSetting } from '@app/actions/scannerActions';
import { CategoryDownloadGate } from '@app/components/catalog/CategoryDownloadGate';
import { RegionSelector } from '@app/components/catalog/RegionSelector';
import { CachedImage } from '@app/components/ui/CachedImage';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { Scroller } from '@app/components/ui/scroll';
import { Rows } from '@app/components/ui/scroll/Rows';
import { SearchBar } from '@app/components/ui/SearchBar';
import { useHeardCount } from '@app/components/ui/SearchBar/useHeard';
import { CustomText } from '@app/components/ui/Text';
import { groupSets, type SeriesGroup } from '@app/lib/catalog/browsing/setBrowsing';
import { useSets } from '@app/lib/catalog/hooks';
import { regionCategory, type CategoryId } from '@app/lib/catalog/regions';
import { parseFilterSet } from '@app/lib/catalog/scanner/scannerFilter';
import { useTranslation } from '@app/lib/i18n';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { useStable } from '@app/utils/useStable';
import { allRows, foundRows, type PickRow, type Row } from './rows';
import styles from './ScannerSetSelection.module.css';

/** The place of the chosen row when the screen opens, as a fraction of the list's height. */
const CHOICE_STANDS_AT = 0.3;
/**
 * Handed to Rows as the row height and used by showChoice to guess where a row lies that is not in
 * the DOM yet, so both uses have to agree.
 */
const ROW_HEIGHT = 56;

/** Chooses the one set or series that the scanner looks for. */
export default function ScannerSetSelection() {
  const { t } = useTranslation();
  const category = useAppState(({ listReducer }) => regionCategory(listReducer.region));
  const { sets } = useSets(category);
  const groups = useMemo(() => groupSets(sets, category), [sets, category]);
  const { type, id } = parseFilterSet(useScannerSettings().filterSet);
  const [search, setSearch] = useState('');
  // The series that holds the choice, whether the choice is the series itself or one of its sets.
  // It is undefined when no single set or series is chosen, or when this region's groups don't
  // contain it.
  const chosenSeries = groups.find((series) =>
    type === 'series' ? series.id === id : type === 'set' && series.sets.some((set) => set.id === id),
  )?.id;
  // Another region has other series, none of which is open yet.
  const [touched, setTouched] = useState<{ category: CategoryId; open: ReadonlySet<number> }>();
  // Until the user opens or closes something, the chosen series stands open, because the row of a
  // chosen set exists only in an open series. The memo keeps the same Set between renders, so that
  // the rows are not built anew each time.
  const untouched = useMemo(() => new Set(chosenSeries === undefined ? [] : [chosenSeries]), [chosenSeries]);
  // What the user opened counts only for the region it was opened in. After a change of region the
  // default applies again, until something is toggled there.
  const open = touched?.category === category ? touched.open : untouched;
  const setOpen = (series: Iterable<number>) => setTouched({ category, open: new Set(series) });
  // Builds a new collection instead of changing the present one, since the rows are recomputed
  // only when the identity of `open` changes.
  const toggle = useStable((series: number) =>
    setOpen(open.has(series) ? [...open].filter((other) => other !== series) : [...open, series]),
  );
  // A search of nothing but spaces counts as none. Passed on to findSets it would match
  // everything, as every word begins with the empty string.
  const text = search.trim();
  const rows = useMemo(
    () => (text ? foundRows(t, groups, text) : allRows(t, groups, open)),
    [t, groups, text, open],
  );

  // Headings are not counted, but whole-series rows are. A search that finds one series by name
  // and two of its sets gives four pick rows with the one for all sets, so the count is 3.
  useHeardCount({
    query: text,
    // The row for all sets stands above whatever was found.
    count: rows.filter(({ kind }) => kind === 'pick').length - 1,
    label: t('navigation.tabs.sets'),
    none: t('components.scannerSetSelection.noResults', { query: text }),
  });

  const list = useRef<HTMLDivElement>(null);
  const top = useRef<HTMLDivElement>(null);
  // Results for a new text begin at the top, wherever the old list was scrolled to. Since the
  // trimmed text is watched, a space typed at the end moves nothing.
  useWhenChanged(text, () => list.current?.scrollTo({ top: 0 }));
  // The choice may lie far down, and is looked for once, as soon as the sets are there.
  const hasShownChoice = useRef(false);
  // Both type and id are compared, because a set and a series may bear the same number. The result
  // is -1 while the sets are missing, and also when the chosen row is in a closed series or not
  // among the results.
  const choice = rows.findIndex((row) => row.kind === 'pick' && row.type === type && row.id === id);
  // Runs again when the index changes, which is how it notices that the sets have arrived.
  // Toggling a series or searching changes the index too, and the ref keeps those from making the
  // list jump.
  useLayoutEffect(() => {
    if (hasShownChoice.current || !type || choice < 0 || !list.current) return;
    // Set only after the checks above have passed, so runs that come before the row exists don't
    // use up the single showing.
    hasShownChoice.current = true;
    showChoice(list.current, choice);
  }, [type, choice]);

  const renderRow = useCallback(
    (row: Row) => {
      if (row.kind === 'pick') return <Pick row={row} isChosen={row.type === type && row.id === id} />;
      if (row.kind === 'series') return <SeriesHeader {...row} onToggle={toggle} />;
      // Only rows of kind 'found' get here: the headings above search results, which can't be
      // opened or closed.
      return (
        <CustomText as="h2" dir="auto" className={styles.found}>
          {row.name}
        </CustomText>
      );
    },
    [toggle, type, id],
  );

  return (
    <div className={styles.screen}>
      <AppbarHeader
        start={<BackAction />}
        end={
          <>
            {!text && (
              <IconButton
                icon={open.size === 0 ? 'unfold-more-horizontal' : 'unfold-less-horizontal'}
                size={24}
                accessibilityLabel={t(
                  `components.scannerSetSelection.${open.size === 0 ? 'expandAll' : 'collapseAll'}`,
                )}
                onPress={() => setOpen(open.size === 0 ? groups.map((series) => series.id) : [])}
              />
            )}
            <RegionSelector />
          </>
        }
      >
        <HeaderTitleBlock title={t('navigation.headers.scannerSetSelection')} />
      </AppbarHeader>
      <div className={styles.search}>
        <SearchBar
          value={search}
          onChangeText={setSearch}
          placeholder={t('components.scannerSetSelection.searchPlaceholder')}
          clearAccessibilityLabel={t('buttons.clear')}
        />
      </div>
      <CategoryDownloadGate categoryId={category}>
        <Scroller ref={list} contentClassName={styles.list}>
          <div ref={top} />
          <Rows
            scroller={list}
            header={top}
            data={rows}
            keyExtractor={({ key }) => key}
            renderItem={renderRow}
            rowHeight={ROW_HEIGHT}
          />
          {text && rows.length === 1 && <NothingFound text={text} />}
        </Scroller>
      </CategoryDownloadGate>
    </div>
  );
}

/** Scrolls to the chosen row in several tries, since rows above it get their heights only as they come into sight. */
function showChoice(list: HTMLElement, row: number, tries = 8) {
  const above = CHOICE_STANDS_AT * list.clientHeight;
  // Pick sets aria-pressed to true on the chosen row alone, so this finds nothing until that row
  // has been rendered.
  const choice = list.querySelector('[aria-pressed=true]');
  // A rendered row is measured; otherwise its place is estimated from its index. In a list 600
  // pixels high, `above` is 180, so row 40 is first sought at 40 * 56 - 180 = 2060. Once the row
  // is in the DOM, its real distance corrects the guess.
  const away = choice
    ? choice.getBoundingClientRect().top - list.getBoundingClientRect().top - above
    : row * ROW_HEIGHT - above - list.scrollTop;
  list.scrollTop += away;
  // Waits a frame, so that rows which have come into sight can be laid out before the next
  // measurement. The limit on tries is needed because the browser clamps scrollTop: a choice near
  // either end of the list may never reach its wanted place, and `away` would then stay above one
  // pixel.
  if (tries > 0 && Math.abs(away) >= 1) requestAnimationFrame(() => showChoice(list, row, tries - 1));
}

interface SeriesProps {
  series: SeriesGroup;
  isOpen: boolean;
  onToggle: (series: number) => void;
}

/**
 * Holds no state: it shows the isOpen it is given and passes only the id up. The caption counts
 * all sets of the series, open or not.
 */
function SeriesHeader({ series: { id, name, logo, sets }, isOpen, onToggle }: SeriesProps) {
  const { t } = useTranslation();
  return (
    <Pressable aria-expanded={isOpen} className={styles.series} onPress={() => onToggle(id)}>
      <span className={styles.logo}>{logo && <CachedImage uri={logo} />}</span>
      <span className={styles.name}>
        <CustomText dir="auto" numberOfLines={1}>
          <b>{name}</b>
        </CustomText>
        <CustomText variant="caption">
          {t('components.scannerSetSelection.setCount', { count: sets.length })}
        </CustomText>
      </span>
      <MaterialDesignIcons name="chevron-down" size={24} className={styles.chevron} />
    </Pressable>
  );
}

/** Choosing one is all that the screen is for, so it closes. */
function Pick({ row: { value, label, icon, symbol }, isChosen }: { row: PickRow; isChosen: boolean }) {
  const dispatch = useAppDispatch();
  const navigation = useNavigation();
  return (
    <Pressable
      aria-pressed={isChosen}
      className={styles.pick}
      onPress={() => {
        // Stores the row's text form of the choice, which the screen reads back through
        // parseFilterSet. Tapping the row that is already chosen stores the same value and closes
        // the screen as well.
        dispatch(updateSetting('filterSet', value));
        navigation.goBack();
      }}
    >
      <span className={styles.symbol}>
        {symbol ? (
          <CachedImage uri={symbol} width={26} height={26} />
        ) : (
          icon && <MaterialDesignIcons name={icon} size={24} />
        )}
      </span>
      <CustomText dir="auto" numberOfLines={1} className={styles.name}>
        {icon || isChosen ? <b>{label}</b> : label}
      </CustomText>
      {isChosen && <MaterialDesignIcons name="check" size={24} color="var(--primary)" />}
    </Pressable>
  );
}

/**
 * Stands below the row for all sets when that is the only row left. foundRows adds a heading for
 * each series it finds, so a single row means that nothing matched.
 */
function NothingFound({ text }: { text: string }) {
  const { t } = useTranslation();
  return (
    <div className={styles.nothing}>
      <CustomText>
        <b>{t('components.scannerSetSelection.noResults', { query: text })}</b>
      </CustomText>
      <CustomText>{t('screens:search.noResultsHint')}</CustomText>
    </div>
  );
}
