/*
 * Draws the toolbar above a card list: the count, the search field, the view mode and select
 * buttons, the filter and the sort. The list itself, its ids and its settings come in as props,
 * and changes go back out through callbacks. The one state kept here is whether the search field
 * is open, since the count and the view mode pair give up their room to it. They come back when
 * the field reports that it has gone, which is after its closing movement has ended.
 */
import { useState, type ComponentProps, type ReactNode, type RefObject } from 'react';
import { IconButton } from '@app/components/ui/IconButton';
import { SkeletonBar } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { useBulkSelectActions, useBulkSelectMode } from '@app/lib/bulkSelect';
import { formatLocaleNumber, useTranslation, type Translate } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { classNames } from '@app/utils/classNames';
import type { ViewMode } from './cardGridLayout';
import controls from './controls.module.css';
import type { DisplayIds } from './displayIds';
import { FilterButton } from './FilterButton';
import { FlatListSearchBar } from './FlatListSearchBar';
import { SortCardsModal } from './SortCardsModal';
import { Toolbar } from './Toolbar';
import styles from './Toolbar.module.css';
import type { CardsFlatListProps } from './types';
import { ViewModeController } from './ViewModeController';

interface Props {
  list: CardsFlatListProps & { canSelect: boolean };
  scroller: RefObject<HTMLElement | null>;
  displayed: DisplayIds;
  viewMode: ViewMode;
  onViewMode: (mode: ViewMode) => void;
  onSearch: (text: string) => void;
  onSearchOpen: (open: boolean) => void;
  filterButton: ComponentProps<typeof FilterButton>;
  sortButton: ComponentProps<typeof SortCardsModal>;
  below: ReactNode;
}

/** The toolbar of a card list. */
export function Controls({ list, scroller, displayed, viewMode, below, ...props }: Props) {
  // Undefined until the search field is first opened. This third state keeps the extra class from
  // the count and the buttons on first render, so they get it only when they return after a
  // search.
  const [search, setSearch] = useState<'open' | 'closed'>();
  const { loading = false, canSelect } = list;
  const { filterActive, searchActive, reloading } = displayed;
  const hasItems = list.cardsArray.length > 0;
  // An active filter or search keeps the controls even when no card is left. Without that, a
  // filter that matches nothing would take away the very buttons that undo it.
  const hasControls = hasItems || filterActive || searchActive || loading;
  const back = search === 'closed' ? styles.back : undefined;

  return (
    <Toolbar
      scroller={scroller}
      hideEdge={list.hideStuckEdge}
      inert={loading && !hasItems && !reloading}
      count={
        list.showCount &&
        search !== 'open' &&
        (hasItems || loading) && <Count label={list.countLabel} n={displayed.shownCount} className={back} />
      }
      below={below}
    >
      {hasControls && (
        <>
          {!list.hideSearch && (
            <FlatListSearchBar
              setSearchQuery={props.onSearch}
              onOpenChange={(open) => {
                setSearch(open ? 'open' : 'closed');
                props.onSearchOpen(open);
              }}
            />
          )}
          {search !== 'open' && (
            <div className={classNames(styles.pair, back)}>
              <ViewModeController viewMode={viewMode} sendOptions={props.onViewMode} />
              {canSelect && <SelectToggle />}
            </div>
          )}
          <FilterButton {...props.filterButton} sourceLoading={loading || reloading} />
          {!list.hideSort && (
            <SortCardsModal {...props.sortButton} sealed={list.sealedSort} hideDate={list.hideDateSort} />
          )}
        </>
      )}
    </Toolbar>
  );
}

/**
 * The number is formatted for the locale before it goes into the text. A label that is undefined,
 * as when the list sets none, falls back to the general word for cards.
 */
export const countText = (t: Translate, n: number, label = t('components.cardsFlatlist.cardsCount')) =>
  t('components.cardsFlatlist.count', { label, n: formatLocaleNumber(n) });

function Count({ label, n, className }: { label?: string; n?: number; className?: string }) {
  const { t } = useTranslation();
  // Undefined means that the count is not known yet and shows a placeholder. Zero is a real count
  // and is written out.
  if (n === undefined) return <SkeletonBar width={72} height={14} className={styles.count} />;
  return (
    <CustomText tabular className={`${styles.count} ${className ?? ''}`}>
      {countText(t, n, label)}
    </CustomText>
  );
}

function SelectToggle() {
  const { t } = useTranslation();
  const isOn = useBulkSelectMode();
  const { toggleSelectMode } = useBulkSelectActions();
  return (
    <IconButton
      icon="checkbox-multiple-marked-outline"
      accessibilityLabel={t(`components.cardsFlatlist.${isOn ? 'exitSelectA11y' : 'selectA11y'}`)}
      className={controls.toggle}
      data-active={isOn || undefined}
      onPress={() => {
        toggleSelectMode();
        // Here isOn is still the value from the render before the toggle, so true means that the
        // mode has just been switched off.
        notify(t(`components.cardsFlatlist.bulkEditMode${isOn ? 'Disabled' : 'Enabled'}`));
      }}
    />
  );
}
