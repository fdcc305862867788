/*
 * Puts the scan list in a bottom sheet over the camera and ties the two together: full height
 * pauses the camera, and leaving it resumes the camera. The chosen order is held by the sheet,
 * flows down to the sorted ids that feed the rows, and is replaced from the sort menu in the head.
 * Position arrives by two routes: onAnimate drives the camera and the callback, while the place
 * from onChange decides whether a new scan scrolls the list to its top.
 */
import { useEffect, useMemo, useRef, useState, useSyncExternalStore, type Ref } from 'react';
import { whenIdle } from '@platform/idle';
import { useCameraHostContext } from '@app/components/camera/CameraHostContext';
import { BottomSheetCustom, type BottomSheetHandle } from '@app/components/ui/BottomSheet';
import { Rows } from '@app/components/ui/scroll/Rows';
import { BulkSelectProvider, useBulkSelectActions } from '@app/lib/bulkSelect';
import { useAnyValuesVersion } from '@app/lib/catalog/hooks';
import { getItemCacheVersion, subscribeItemCache } from '@app/lib/catalog/itemCache';
import { useTranslation } from '@app/lib/i18n';
import { sortScanListIds, useScanListActions, useScanListData, type ScanListSort } from '@app/lib/scanList';
import { useStableIds } from '@app/utils/useStableIds';
import { ROW_HEIGHT, ScannedCardItem } from './ScannedCardItem';
import styles from './ScannedCardsSheet.module.css';
import { SheetHead } from './SheetHead';

/** At the lower one, the camera's picture can still be seen above the sheet. */
const SNAP_POINTS = ['45%', '90%'] as const;
/**
 * These are indexes into SNAP_POINTS, so 0 is 45% and 1 is 90%, while -1 means closed. A change to
 * the points has to be matched here.
 */
const PARTLY_OPEN = 0;
const FULLY_OPEN = 1;

/** Another object for each choice: choosing the same order again sorts corrected rows anew. */
interface Order {
  readonly sort: ScanListSort;
}

interface Props {
  ref: Ref<BottomSheetHandle>;
  /** Called as soon as the sheet begins to open or to close. */
  onOpenChange: (isOpen: boolean) => void;
  onClose: () => void;
  onAddCards: () => void;
}

/** The scan list, over the camera. Fully open it hides the camera, which rests meanwhile. */
export function ScannedCardsSheet({ ref, onOpenChange, onClose, onAddCards }: Props) {
  const { t } = useTranslation();
  const { paused, pauseCamera, resetBatterySaverTimer } = useCameraHostContext();
  // Remembers whether the sheet itself paused the camera. If something else had paused it before
  // the sheet reached full height, this stays false and that pause is left alone.
  const isPausedByList = useRef(false);
  const [place, setPlace] = useState(-1);
  const [order, setOrder] = useState<Order>({ sort: 'recent' });

  // Opening straight to full height arrives as (-1, 1): reported as open, camera paused. Closing
  // from there is (1, -1): reported as closed, camera resumed, battery timer reset. Moves between
  // closed and partly open reach only the callback.
  function follow(from: number, to: number) {
    onOpenChange(to >= 0);
    if (to === FULLY_OPEN && !paused) {
      isPausedByList.current = true;
      pauseCamera(true);
    } else if (from === FULLY_OPEN && isPausedByList.current) {
      isPausedByList.current = false;
      pauseCamera(false);
      resetBatterySaverTimer();
    }
  }

  return (
    <BottomSheetCustom
      ref={ref}
      index={-1}
      snapPoints={SNAP_POINTS}
      modal={false}
      cameraGradient
      anchorEndInLandscape
      accessibilityLabel={t('components.bottomSheetCards.scannedCards')}
      onAnimate={follow}
      onChange={setPlace}
      testID="scan-list"
    >
      {/* A closed list has nothing selected. */}
      <BulkSelectProvider>
        <ListContent
          order={order}
          onOrder={setOrder}
          isPartlyOpen={place === PARTLY_OPEN}
          onClose={onClose}
          onAddCards={onAddCards}
        />
      </BulkSelectProvider>
    </BottomSheetCustom>
  );
}

/**
 * Kept at module level so that its identity is stable; a new function on each render would make
 * useSyncExternalStore subscribe anew each time.
 */
const noSubscription = () => () => {};

/** The rows in the order that the user chose. */
function useSortedIds(order: Order): readonly number[] {
  const { sort } = order;
  const ids = useScanListData(({ scanListIds }) => scanListIds);
  const list = useScanListActions();
  // Names and prices come with the cards.
  const needsCards = sort === 'name' || sort === 'value';
  // For orders that need no card data the snapshot is the constant 0, so cards arriving in the
  // cache cause no new sort here.
  const cards = useSyncExternalStore(needsCards ? subscribeItemCache : noSubscription, () =>
    needsCards ? getItemCacheVersion() : 0,
  );
  const values = useAnyValuesVersion();
  // Row data is read from list.data without being a dependency: in the quantity order, a row
  // raised from 1 to 5 copies moves only with the next sort.
  const sorted = useMemo(
    () => sortScanListIds(ids, list.data.scanListData, sort),
    // eslint-disable-next-line react-hooks/exhaustive-deps -- A corrected row stays where it is until the list changes.
    [ids, order, cards, values],
  );
  return useStableIds(sorted);
}

interface ContentProps {
  order: Order;
  onOrder: (order: Order) => void;
  isPartlyOpen: boolean;
  onClose: () => void;
  onAddCards: () => void;
}

const renderRow = (id: number) => <ScannedCardItem id={id} />;

function ListContent({ order, onOrder, isPartlyOpen, onClose, onAddCards }: ContentProps) {
  const { recomputeStats } = useScanListActions();
  const { clearSelection } = useBulkSelectActions();
  const { sort } = order;
  const ids = useSortedIds(order);
  const scroller = useRef<HTMLDivElement>(null);
  const top = useRef<HTMLDivElement>(null);

  // What whenIdle returns becomes the effect's cleanup, so wrapping the call in braces without a
  // return would lose it.
  useEffect(() => whenIdle(recomputeStats, 500), [recomputeStats]);
  const isEmpty = ids.length === 0;
  // The head's cancel button calls clearSelection as well. Without it here, select mode could
  // outlive the emptied list, and the next scan would bring the selection head back.
  useEffect(() => {
    if (isEmpty) clearSelection();
  }, [isEmpty, clearSelection]);

  // The newest scan is seen while the camera goes on.
  const count = useRef(ids.length);
  // The count is stored on shrinking too: going from 5 to 4 does not scroll, and the next scan
  // back to 5 counts as growth. A change of position or order alone leaves the count equal, so it
  // does not scroll either.
  useEffect(() => {
    const hasGrown = ids.length > count.current;
    count.current = ids.length;
    if (hasGrown && isPartlyOpen && sort === 'recent')
      scroller.current!.scrollTo({ top: 0, behavior: 'smooth' });
  }, [ids, isPartlyOpen, sort]);

  return (
    <div className={styles.sheet}>
      <div className={styles.head}>
        <SheetHead
          sort={sort}
          onSort={(picked) => {
            onOrder({ sort: picked });
            scroller.current!.scrollTo({ top: 0 });
          }}
          onClose={onClose}
          onAddCards={onAddCards}
        />
      </div>
      <div ref={scroller} className={styles.list} data-sheet-scroller="">
        <div ref={top} />
        <Rows
          scroller={scroller}
          header={top}
          data={ids}
          keyExtractor={String}
          rowHeight={ROW_HEIGHT}
          renderItem={renderRow}
        />
      </div>
    </div>
  );
}
