/** Everything that was sold from one list, or from all. */
import { useCallback, useLayoutEffect, useMemo, useRef, useState, type ReactNode } from 'react';
import { useNavigation, useRoute, type NavigationProp, type RouteProp } from '@react-navigation/core';
import { useLeaveWhenSignedOut } from '@app/components/lists/useLeaveWhenSignedOut';
import { usePullToSync } from '@app/components/lists/usePullToSync';
import { Button } from '@app/components/ui/Button';
import { Chip } from '@app/components/ui/Chip';
import { HeaderScrollShadow, headerRight, type HeaderOptions } from '@app/components/ui/Header';
import { IconButton } from '@app/components/ui/IconButton';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup } from '@app/components/ui/placeholders';
import { FlatList } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { exportSales } from '@app/lib/export/exportToCsv';
import { useTranslation } from '@app/lib/i18n';
import { readSaleSort, SALE_SORTS, sortSales, writeSaleSort, type SaleSort } from '@app/lib/sales/saleSort';
import type { SaleRow } from '@app/lib/sales/saleRow';
import { useListIndex } from '@app/lib/userData/hooks';
import { useSaleRows, useUserDataReady } from '@app/lib/userData/joinHooks';
import type { RouteParams } from '@app/navigation/routes';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppState } from '@app/store/useAppState';
import { liveValue } from '@app/utils/liveValue';
import { SaleLogRow } from './SaleLogRow';
import styles from './SoldLog.module.css';
import { Summary } from './Summary';

type Navigation = NavigationProp<RouteParams, 'SoldLog', undefined, never, HeaderOptions>;

/**
 * Stands for rows that aren't there, so that sales is an array from the first render and
 * hasContent can be read before the early returns below.
 */
const NONE: readonly SaleRow[] = [];

export default function SoldLog() {
  const { t, currentLanguage } = useTranslation();
  const text = (key: string) => t(`screens:soldLog.${key}`);
  const navigation = useNavigation<Navigation>();
  const { params } = useRoute<RouteProp<RouteParams, 'SoldLog'>>();
  // The alias is resolved inside the selector, so an open screen moves to the new id as soon as
  // idAliases gets one, without another navigation.
  const wanted = useAppState(
    ({ tempReducer }) => params?.listId && resolveAlias(tempReducer.idAliases, params.listId),
  );
  const { byId } = useListIndex();
  // A list that has gone leaves the sales of all lists.
  const list = wanted ? byId.get(wanted) : undefined;
  const isReady = useUserDataReady();
  // Null asks for the sales of no particular list. The query stays disabled until the user data is
  // ready, which is also when the syncing message below gives way.
  const { rows, loading, error, reload } = useSaleRows(list?.id ?? null, { enabled: isReady });
  // The function itself is passed, so the stored order is read on the first render and not on
  // later ones.
  const [sort, setSort] = useState(readSaleSort);
  const sales = useMemo(() => sortSales(rows ?? NONE, sort, currentLanguage), [rows, sort, currentLanguage]);
  // Made once and handed to both the header shadow and the list, which have to share the same
  // object for the shadow to follow the scrolling.
  const [scrollY] = useState(() => liveValue(0));
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const pull = usePullToSync();

  const isSignedOut = useLeaveWhenSignedOut();

  const hasContent = sales.length > 0;
  // Taken from the list that was found, not from the route. When that list has gone, the rows
  // cover all lists, and the export button gets undefined to match.
  const listId = list?.id;
  const title = text('title');
  // A layout effect sets the header before the browser paints. Its dependencies are plain values,
  // so a new array of sales with the same hasContent doesn't set the options again.
  useLayoutEffect(() => {
    navigation.setOptions({
      title,
      ...headerRight(() => hasContent && <ExportButton listId={listId} />),
    });
  }, [navigation, title, hasContent, listId]);

  // The list's name is given just when the log spans all lists, as the caption names a single one.
  // A sale whose list isn't in byId goes without a name.
  const renderSale = useCallback(
    (row: SaleRow) => (
      <SaleLogRow
        row={row}
        listName={listId ? undefined : byId.get(row.sale.listId ?? '')?.name}
        currency={currency}
      />
    ),
    [listId, byId, currency],
  );

  const caption = list && (
    <CustomText as="p" numberOfLines={1} className={styles.subtle}>
      {list.name}
    </CustomText>
  );
  // Puts the caption above the placeholders and the empty message. The filled list doesn't need
  // it, because its own header holds the caption and scrolls with the rows.
  const captioned = (content: ReactNode) => (
    <>
      {caption && <div className={styles.header}>{caption}</div>}
      {content}
    </>
  );

  // The early returns start after the last hook, since React needs the same hooks in each render.
  // Their order matters too: an error comes before loading, and missing rows come before empty
  // ones.
  if (isSignedOut) return null;
  if (!isReady) return <Message text={t('screens:portfolioAnalytics.state.syncing')} />;
  if (error)
    return (
      <Message text={text('loadFailed')}>
        <Button mode="outlined" accessibilityLabel={text('retryA11y')} onPress={reload}>
          {t('social.retry')}
        </Button>
      </Message>
    );
  // Placeholders show while there is nothing else. A reload with sales already on screen leaves
  // them in place.
  if (loading && !hasContent) return captioned(<Placeholders />);
  // Neither loading nor failed, yet no rows. Without this check the next line would tell the user
  // that nothing was sold.
  if (!rows) return <Message text={t('screens:portfolioAnalytics.state.catalogUpdating')} />;
  if (!hasContent) return captioned(<Message text={text('empty')} />);
  return (
    <>
      <HeaderScrollShadow scrollY={scrollY} />
      <FlatList
        {...pull}
        scrollY={scrollY}
        contentClassName={styles.content}
        rowHeight={73}
        data={sales}
        keyExtractor={({ sale }) => sale.clientId}
        renderItem={renderSale}
        header={
          <div className={styles.header}>
            {caption}
            <Summary rows={sales} />
            <SortChips
              value={sort}
              onChange={(chosen) => {
                setSort(chosen);
                // The state sorts the open list at once, and the stored value is what readSaleSort
                // finds when the screen is mounted again.
                writeSaleSort(chosen);
              }}
            />
          </div>
        }
      />
    </>
  );
}

/**
 * Keeps no state of its own. Labels are looked up as screens:soldLog.sort plus the sort's name, so
 * a new entry in SALE_SORTS needs a translation under that key.
 */
function SortChips({ value, onChange }: { value: SaleSort; onChange: (sort: SaleSort) => void }) {
  const { t } = useTranslation();
  return (
    <div role="group" aria-label={t('common.sort')} className={styles.chips}>
      {SALE_SORTS.map((sort) => (
        <Chip key={sort} selected={sort === value} onPress={() => onChange(sort)}>
          {t(`screens:soldLog.sort.${sort}`)}
        </Chip>
      ))}
    </div>
  );
}

function ExportButton({ listId }: { listId: string | undefined }) {
  const { t } = useTranslation();
  // A ref and not state, because a second press may come before React has rendered again, and it
  // has to see the new value.
  const isRunning = useRef(false);
  return (
    <IconButton
      icon="file-export-outline"
      accessibilityLabel={t('screens:soldLog.exportA11y')}
      onPress={() => {
        if (isRunning.current) return;
        isRunning.current = true;
        // Cleared after a failure as well, or the button would stay dead until it is mounted anew.
        void exportSales(listId).finally(() => (isRunning.current = false));
      }}
    />
  );
}

/**
 * The role covers the text alone, so a button passed as a child isn't part of what a screen reader
 * announces.
 */
const Message = ({ text, children }: { text: string; children?: ReactNode }) => (
  <div className={styles.message}>
    <CustomText as="p" role="status">
      {text}
    </CustomText>
    {children}
  </div>
);

const Placeholders = () => (
  <SkeletonGroup className={styles.placeholders}>
    {Array.from({ length: 6 }, (_, row) => (
      <SkeletonBar key={row} width="100%" height={64} radius={SKELETON_RADIUS.card} />
    ))}
  </SkeletonGroup>
);
