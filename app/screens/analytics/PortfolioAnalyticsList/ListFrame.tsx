/*
 * Gives the analyses' lists a common frame: caption and header on top, then the rows or the reason
 * why there are none. The caller fetches the data and cuts the rows; the frame only reads the
 * request's state and compares the number of rows with the total. The scroll position is shared by
 * the list and the shadow below the app's header.
 */
import { useState, type ReactNode } from 'react';
import { MarketStateView } from '@app/components/market/MarketStateView';
import { MoverRowsSkeleton } from '@app/components/market/Movers';
import { HeaderScrollShadow } from '@app/components/ui/Header';
import { SkeletonLine } from '@app/components/ui/placeholders';
import { FlatList } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { liveValue } from '@app/utils/liveValue';
import { LoadFailed } from '../sections/LoadFailed';
import { SetBarRowsSkeleton } from '../sections/SetBarRows';
import styles from './PortfolioAnalyticsList.module.css';

/** The longest list that is shown. */
export const ROW_CAP = 200;

/** The state of the request for a list's data. */
export interface Source {
  loading: boolean;
  error: boolean;
  reload: () => void;
  /** There is no catalogue at the moment. */
  unavailable: boolean;
}

interface Props<Row> {
  source: Source;
  /**
   * An empty text means that the caption is still to come and draws a placeholder line; null
   * leaves the line out.
   */
  caption: string | null;
  header?: ReactNode;
  /**
   * Already cut by the caller, as nothing is cut here.
   */
  rows: readonly Row[];
  /**
   * Has to differ from row to row.
   */
  keyOf: (row: Row) => string;
  renderRow: (row: Row) => ReactNode;
  /** The number of rows before the list was cut to `ROW_CAP`. */
  total: number;
  /**
   * A text is put into the usual view for empty states; anything else is drawn as it is.
   */
  empty: ReactNode;
  /**
   * Changes only the placeholder rows shown while loading.
   */
  ofSets?: boolean;
}

export function ListFrame<Row>({
  source,
  caption,
  header,
  rows,
  keyOf,
  renderRow,
  total,
  empty,
  ofSets = false,
}: Props<Row>) {
  const { t } = useTranslation();
  // The initializer makes one live value for the life of the list, so that shadow and list keep
  // sharing the same one.
  const [scrollY] = useState(() => liveValue(0));
  const { loading, error, reload, unavailable } = source;
  const isThere = !loading && !error && !unavailable;

  const top = (
    <div className={styles.top}>
      {caption === '' && (
        <div aria-hidden data-testid="list-scope-skeleton">
          <SkeletonLine className={styles.caption} width="40%" />
        </div>
      )}
      {caption && (
        <CustomText as="p" numberOfLines={1} className={styles.caption} data-testid="list-scope">
          {caption}
        </CustomText>
      )}
      {!error && !unavailable && header}
    </div>
  );
  // The order of the checks matters: loading hides an earlier error, and an error goes before a
  // missing catalogue. The caption stays in all three cases, but the header is dropped for the
  // last two.
  if (!isThere)
    return (
      <div className={styles.list}>
        {top}
        {loading ? (
          ofSets ? (
            <div className={styles.sets}>
              <SetBarRowsSkeleton count={6} />
            </div>
          ) : (
            <MoverRowsSkeleton />
          )
        ) : error ? (
          <LoadFailed onRetry={reload} />
        ) : (
          <MarketStateView kind="empty" message={t('screens:portfolioAnalytics.state.catalogUpdating')} />
        )}
      </div>
    );
  // The footer appears only when rows were cut: 200 of 350 gets a line with both numbers, 200 of
  // 200 gets none.
  return (
    <>
      <HeaderScrollShadow scrollY={scrollY} />
      <FlatList
        scrollY={scrollY}
        contentClassName={styles.list}
        data={rows}
        keyExtractor={keyOf}
        renderItem={renderRow}
        rowHeight={73}
        header={top}
        empty={typeof empty === 'string' ? <MarketStateView kind="empty" message={empty} /> : empty}
        footer={
          rows.length < total && (
            <CustomText as="p" className={styles.capped}>
              {t('screens:portfolioAnalytics.list.capped', {
                shown: formatLocaleNumber(rows.length),
                total: formatLocaleNumber(total),
              })}
            </CustomText>
          )
        }
      />
    </>
  );
}
