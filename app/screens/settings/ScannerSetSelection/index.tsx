import { useLayoutEffect, useMemo, useRef, useState, type ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { updateSetting } from '@app/actions/scannerActions';
import { CategoryDownloadGate } from '@app/components/catalog/CategoryDownloadGate';
import { RegionSelector } from '@app/components/catalog/RegionSelector';
import { CachedImage } from '@app/components/ui/CachedImage';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { IconButton } from '@app/components/ui/IconButton';
import { Pressable } from '@app/components/ui/Pressable';
import { SearchBar } from '@app/components/ui/SearchBar';
import { CustomText } from '@app/components/ui/Text';
import { groupSets, type SeriesGroup } from '@app/lib/catalog/browsing/setBrowsing';
import { formatSetNameWithYear } from '@app/lib/catalog/browsing/setDates';
import { useSets } from '@app/lib/catalog/hooks';
import { resolveStoredImageUrl } from '@app/lib/catalog/images';
import type { CatalogSet } from '@app/lib/catalog/queries';
import { regionCategory } from '@app/lib/catalog/regions';
import { filterSetText, parseFilterSet } from '@app/lib/catalog/scanner/scannerFilter';
import { useTranslation } from '@app/lib/i18n';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { findSets } from './findSets';
import styles from './ScannerSetSelection.module.css';

/** Of the list's height, from its top: so far down stands the choice when the screen opens. */
const CHOICE_STANDS_AT = 0.3;

/** Chooses the one set or series that the scanner looks for. */
export default function ScannerSetSelection() {
  const category = useAppState(({ listReducer }) => regionCategory(listReducer.region));
  // Another region has other series, none of which is open yet.
  return <Chooser key={category} category={category} />;
}

function Chooser({ category }: { category: ReturnType<typeof regionCategory> }) {
  const { t } = useTranslation();
  const { sets } = useSets(category);
  const groups = useMemo(() => groupSets(sets, category), [sets, category]);
  const { type, id } = parseFilterSet(useScannerSettings().filterSet);
  const [search, setSearch] = useState('');
  const [touched, setTouched] = useState<ReadonlySet<number>>();
  const chosenSeries = groups.find((series) =>
    type === 'series' ? series.id === id : type === 'set' && series.sets.some((set) => set.id === id),
  );
  const open = touched ?? new Set(chosenSeries ? [chosenSeries.id] : []);
  const toggle = (series: number) => {
    const next = new Set(open);
    if (!next.delete(series)) next.add(series);
    setTouched(next);
  };
  const text = search.trim();

  // The choice may lie far down, and is looked for once, as soon as the sets are there.
  const list = useRef<HTMLDivElement>(null);
  const hasShownChoice = useRef(false);
  useLayoutEffect(() => {
    const choice = list.current!.querySelector('[aria-pressed=true]');
    if (hasShownChoice.current || !chosenSeries || !choice) return;
    hasShownChoice.current = true;
    const { top, height } = list.current!.getBoundingClientRect();
    list.current!.scrollTop += choice.getBoundingClientRect().top - top - CHOICE_STANDS_AT * height;
  }, [chosenSeries]);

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
                onPress={() => setTouched(new Set(open.size === 0 ? groups.map((series) => series.id) : []))}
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
      <div ref={list} className={styles.list}>
        <CategoryDownloadGate categoryId={category}>
          <Pick value="" isChosen={type === ''} icon="cards-outline" isStrong>
            {t('components.scannerSetPicker.allSets')}
          </Pick>
          {text ? (
            <Found groups={groups} text={text} />
          ) : (
            groups.map((series) => (
              <section key={series.id}>
                <Pressable
                  aria-expanded={open.has(series.id)}
                  className={styles.series}
                  onPress={() => toggle(series.id)}
                >
                  <span className={styles.logo}>{series.logo && <CachedImage uri={series.logo} />}</span>
                  <span className={styles.name}>
                    <CustomText dir="auto" numberOfLines={1}>
                      <b>{series.name}</b>
                    </CustomText>
                    <CustomText variant="caption">
                      {t('components.scannerSetSelection.setCount', { count: series.sets.length })}
                    </CustomText>
                  </span>
                  <MaterialDesignIcons name="chevron-down" size={24} className={styles.chevron} />
                </Pressable>
                {open.has(series.id) && <Choices series={series} sets={series.sets} withAll />}
              </section>
            ))
          )}
        </CategoryDownloadGate>
      </div>
    </div>
  );
}

function Found({ groups, text }: { groups: readonly SeriesGroup[]; text: string }) {
  const { t } = useTranslation();
  const found = findSets(groups, text);
  if (found.length === 0)
    return (
      <div className={styles.nothing} role="status">
        <CustomText>
          <b>{t('components.scannerSetSelection.noResults', { query: text })}</b>
        </CustomText>
        <CustomText>{t('screens:search.noResultsHint')}</CustomText>
      </div>
    );
  return found.map(({ series, isNamed, sets }) => (
    <section key={series.id}>
      <CustomText as="h2" dir="auto" className={styles.found}>
        {series.name}
      </CustomText>
      <Choices series={series} sets={sets} withAll={isNamed} />
    </section>
  ));
}

interface ChoicesProps {
  series: SeriesGroup;
  sets: readonly CatalogSet[];
  withAll: boolean;
}

function Choices({ series, sets, withAll }: ChoicesProps) {
  const { t } = useTranslation();
  const { type, id } = parseFilterSet(useScannerSettings().filterSet);
  return (
    <>
      {withAll && (
        <Pick
          value={filterSetText('series', series.name, series.id)}
          isChosen={type === 'series' && id === series.id}
          icon="layers-outline"
          isStrong
        >
          {t('components.scannerSetSelection.allSeriesSets', { series: series.name })}
        </Pick>
      )}
      {sets.map((set) => (
        <Pick
          key={set.id}
          value={filterSetText('set', set.name, set.id)}
          isChosen={type === 'set' && id === set.id}
          symbol={resolveStoredImageUrl(set.symbol)}
        >
          {formatSetNameWithYear({ ...set, setType: set.setType ?? '' })}
        </Pick>
      ))}
    </>
  );
}

interface PickProps {
  /** As the setting keeps it. */
  value: string;
  isChosen: boolean;
  icon?: GlyphName;
  symbol?: string | null;
  isStrong?: boolean;
  children: ReactNode;
}

/** Choosing one is all that the screen is for, so it closes. */
function Pick({ value, isChosen, icon, symbol, isStrong, children }: PickProps) {
  const dispatch = useAppDispatch();
  const navigation = useNavigation();
  return (
    <Pressable
      aria-pressed={isChosen}
      className={styles.pick}
      onPress={() => {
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
        {isStrong || isChosen ? <b>{children}</b> : children}
      </CustomText>
      {isChosen && <MaterialDesignIcons name="check" size={24} color="var(--primary)" />}
    </Pressable>
  );
}
