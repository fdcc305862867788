/*
 * Compares the user's watchlists by value, cost still to pay and progress. The rows are grouped
 * into totals per list, sorted by the chosen order and passed through `Folding`, which decides how
 * many are shown. Pressing a list reports its id through `onPick`. The sort order starts from the
 * stored preference, and a new choice is written back to it.
 */
import { useMemo, useState } from 'react';
import { FilterMenu } from '@app/components/analytics/controls';
import { SectionCard } from '@app/components/analytics/sections';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import {
  readWatchlistListSort,
  WATCHLIST_LIST_SORTS,
  writeWatchlistListSort,
  type WatchlistListSort,
} from '@app/lib/analytics/preferences';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import type { WatchlistAnalyticsRow } from '@app/lib/userData/joins';
import {
  byWatchlist,
  isUnpricedList,
  sortByWatchlist,
  type WatchlistTotals,
} from '@app/lib/userData/watchlistAnalytics';
import { Folding } from './Folding';
import styles from './WatchlistAnalytics.module.css';

interface Props {
  rows: readonly WatchlistAnalyticsRow[];
  /**
   * Needs an entry for each `listId` found in `rows`, since the name is read with `!`.
   */
  names: ReadonlyMap<string, string>;
  currency: DisplayCurrency;
  onPick: (watchlistId: string) => void;
}

/** The watchlists side by side. */
export function ByWatchlistSection({ rows, names, currency, onPick }: Props) {
  const { t } = useTranslation();
  const [sort, setSort] = useState(readWatchlistListSort);
  // `names` is a dependency because the sort receives it too: a renamed list may have to move.
  const lists = useMemo(() => sortByWatchlist(byWatchlist(rows), sort, names), [rows, sort, names]);
  // A single list has nothing to be compared with. The return follows the hooks, so their order
  // doesn't change when a second list appears.
  if (lists.length < 2) return null;
  return (
    <SectionCard
      title={t('screens:watchlistAnalytics.byWatchlist.title')}
      subtitle={t('screens:watchlistAnalytics.byWatchlist.caption')}
      headerAccessory={
        <ListSortButton
          value={sort}
          onChange={(chosen) => {
            // The state reorders the lists now; the stored value is read on the next mount.
            setSort(chosen);
            writeWatchlistListSort(chosen);
          }}
        />
      }
    >
      <Folding rows={lists} testID="by-watchlist-toggle">
        {(shown) => (
          <div className={styles.lists}>
            {shown.map((totals) => (
              <ListRow
                key={totals.listId}
                totals={totals}
                name={names.get(totals.listId)!}
                currency={currency}
                onPress={() => onPick(totals.listId)}
              />
            ))}
          </div>
        )}
      </Folding>
    </SectionCard>
  );
}

interface SortProps {
  value: WatchlistListSort;
  onChange: (sort: WatchlistListSort) => void;
}

/**
 * The button shows only an icon, so its accessibility label also names the current order, which
 * can't be seen otherwise until the menu is open.
 */
function ListSortButton({ value, onChange }: SortProps) {
  const { t } = useTranslation();
  const nameOf = (sort: WatchlistListSort) => t(`screens:watchlistAnalytics.sort.${sort}`);
  return (
    <FilterMenu
      title={t('screens:watchlistAnalytics.sort.title')}
      options={WATCHLIST_LIST_SORTS.map((sort) => ({ value: sort, label: nameOf(sort) }))}
      value={value}
      onSelect={onChange}
      testID="watchlist-sort"
      anchor={({ expanded, onOpen }) => (
        <Pressable
          aria-haspopup="menu"
          aria-expanded={expanded}
          accessibilityLabel={`${t('screens:watchlistAnalytics.sort.a11y')}, ${nameOf(value)}`}
          className={styles.sort}
          onPress={onOpen}
        >
          <MaterialDesignIcons name="sort" size={20} />
        </Pressable>
      )}
    />
  );
}

interface RowProps {
  totals: WatchlistTotals;
  name: string;
  currency: DisplayCurrency;
  onPress: () => void;
}

function ListRow({ totals, name, currency, onPress }: RowProps) {
  const { t } = useTranslation();
  const text = (key: string, options?: Record<string, string | number>) =>
    t(`screens:watchlistAnalytics.byWatchlist.${key}`, options);
  const { listId, listValueUsd, stillToBuyUsd, unpriced } = totals;
  // Different from `unpriced > 0`, which holds as soon as one item lacks a price. Here the list as
  // a whole counts as unpriced, and both amounts are replaced by a text.
  const isUnpriced = isUnpricedList(totals);
  // The dash stands in when the amount can't be formatted in the chosen currency.
  const money = (usd: number) =>
    isUnpriced ? text('noPrice') : (formatConvertedPrice(usd, currency) ?? '–');
  const [value, toBuy] = [money(listValueUsd), money(stillToBuyUsd)];
  const progress = { owned: formatLocaleNumber(totals.owned), total: formatLocaleNumber(totals.total) };
  // An empty list gives 0 instead of dividing zero by zero, which would make the width invalid.
  // With 7 of 12 owned, 58.33 is rounded to 58.
  const percent = totals.total ? Math.round((totals.owned / totals.total) * 100) : 0;
  // The label is read out in place of the row's separate texts, so it has to carry all of them.
  // The order of the tests matters: a list that counts as unpriced is caught first and is never
  // announced with amounts, and only then is a partly unpriced list told from a fully priced one.
  const spoken = isUnpriced
    ? text('rowA11yNoPrice', { name, ...progress })
    : unpriced > 0
      ? text('rowA11yUnpriced', { count: unpriced, name, value, toBuy, ...progress })
      : text('rowA11y', { name, value, toBuy, ...progress });
  // The fill is sized with `inlineSize`, which follows the writing direction. The line about
  // unpriced items appears whenever some are missing a price, even if the amounts above it are
  // shown.
  return (
    <Pressable
      accessibilityLabel={spoken}
      testID={`by-watchlist-row-${listId}`}
      className={styles.list}
      onPress={onPress}
    >
      <span className={styles.listLine}>
        <CustomText numberOfLines={1} className={styles.listName}>
          {name}
        </CustomText>
        <CustomText tabular className={styles.listValue}>
          {value}
        </CustomText>
      </span>
      <span className={styles.listLine}>
        <CustomText tabular className={styles.listDetail}>
          {text('toBuy', { amount: toBuy })}
        </CustomText>
        <CustomText tabular className={styles.listDetail}>
          {text('progress', progress)}
        </CustomText>
      </span>
      <span className={styles.track}>
        <span
          className={styles.fill}
          style={{ inlineSize: `${percent}%` }}
          data-testid={`by-watchlist-fill-${listId}`}
        />
      </span>
      {unpriced > 0 && (
        <CustomText className={styles.listDetail}>{text('unpriced', { count: unpriced })}</CustomText>
      )}
    </Pressable>
  );
}
