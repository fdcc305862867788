/** Rows at the head of a collection's screens that lead to its analyses and its sales. */
import type { ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './EntryRows.module.css';

/** Ways into further screens: a single one has the whole width, two share it, and three are tiles. */
export const EntryRows = ({ children }: { children: ReactNode }) => (
  <div className={styles.rows}>{children}</div>
);

interface RowProps {
  icon: GlyphName;
  label: string;
  /** Tells screen readers where the row leads. */
  hint?: string;
  onPress: () => void;
}

export const HeaderEntryRow = ({ icon, label, hint, onPress }: RowProps) => (
  <Pressable aria-description={hint} className={styles.row} onPress={onPress}>
    <span className={styles.badge}>
      <MaterialDesignIcons name={icon} size={20} />
    </span>
    <CustomText numberOfLines={2} className={styles.label}>
      {label}
    </CustomText>
    <MaterialDesignIcons name="chevron-right" size={22} className={styles.chevron} />
  </Pressable>
);

interface AnalyticsProps {
  setId?: number;
  watchlistId?: string;
  allWatchlists?: boolean;
  /** Without any of these, the whole collection is meant. */
  listId?: string;
}

export function AnalyticsEntryRow({ setId, watchlistId, allWatchlists, listId }: AnalyticsProps) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const [hint, open] =
    setId !== undefined
      ? ['Set', () => navigate('SetAnalytics', { setId })]
      : watchlistId !== undefined
        ? ['Watchlist', () => navigate('WatchlistAnalytics', { watchlistId })]
        : allWatchlists
          ? ['AllWatchlists', () => navigate('WatchlistAnalytics')]
          : listId
            ? ['List', () => navigate('PortfolioAnalytics', { listId })]
            : ['', () => navigate('PortfolioAnalytics')];
  return (
    <HeaderEntryRow
      icon="chart-box-outline"
      label={t('components.analytics.entry')}
      hint={t(`components.analytics.entryHint${hint}`)}
      onPress={open}
    />
  );
}

/** Leads to the sales from a list, or to all of them. */
export function SoldEntryRow({ listId }: { listId?: string }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  return (
    <HeaderEntryRow
      icon="cash-check"
      label={t('components.sale.entry')}
      hint={t(listId ? 'components.sale.entryHintList' : 'components.sale.entryHint')}
      onPress={() => navigate('SoldLog', listId ? { listId } : undefined)}
    />
  );
}
