/*
 * Draws the change of a whole set as a row with symbol, name, value and change pill, and the
 * placeholder list for such rows. The index entry brings the numbers and the catalog set the name
 * and symbol; the two can arrive apart, so the row also works without the set. The amount is
 * converted to the currency in the app's state, and a new currency renders the row again.
 */
import { memo } from 'react';
import { ChangePill } from '@app/components/market/ChangePill';
import { CachedImage } from '@app/components/ui/CachedImage';
import { SkeletonBar, SkeletonGroup, SkeletonLine, SkeletonPill } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { RowBody } from '@app/components/ui/Row';
import { CustomText } from '@app/components/ui/Text';
import { resolveStoredImageUrl } from '@app/lib/catalog/images';
import type { CatalogSet } from '@app/lib/catalog/queries';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import {
  changeToPct,
  formatPct,
  type IndexWindow,
  type SealedSetIndexEntry,
  type SetIndexEntry,
} from '@app/lib/market/indexes';
import { useAppState } from '@app/store/useAppState';
import styles from './Movers.module.css';

interface Props {
  /** Missing until it has loaded. */
  set: CatalogSet | undefined;
  entry: SetIndexEntry | SealedSetIndexEntry;
  /** The window whose change is shown. */
  changeKey: IndexWindow;
  onPress: () => void;
}

/** How a set has moved. Its sealed products have no value of their own. */
export const SetMoverRow = memo(function SetMoverRow({ set, entry, changeKey, onPress }: Props) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Tells the two kinds of entry apart by the field itself. Without it `value` is null, which
  // drops the amount from the row and picks the label that has no value.
  const value = 'value' in entry ? formatConvertedPrice(entry.value, currency) : null;
  // Converted once, so that the pill and the spoken label start from the same percentage.
  const change = changeToPct(entry.change[changeKey]);
  const symbol = resolveStoredImageUrl(set?.symbol);
  // Undefined until the set has loaded. The label then says only that it is loading, although the
  // change is already on the screen.
  const spoken = set && { set: set.name, pct: formatPct(change, 1) };
  return (
    <Pressable
      accessibilityLabel={
        !spoken
          ? t('common.loading')
          : value
            ? t('components.market.setMovers.rowA11y', { ...spoken, value })
            : t('components.market.setMovers.rowA11yNoValue', spoken)
      }
      onPress={onPress}
      className={styles.setRow}
    >
      <span className={styles.symbol}>{symbol && <CachedImage uri={symbol} />}</span>
      <RowBody>
        {set ? (
          <CustomText numberOfLines={1} className={styles.setName}>
            {set.name}
          </CustomText>
        ) : (
          <SkeletonLine className={styles.setName} width="60%" />
        )}
        {value && (
          <CustomText tabular className={styles.price}>
            {value}
          </CustomText>
        )}
        <span className={styles.setChange}>
          <ChangePill pct={change} />
        </span>
      </RowBody>
    </Pressable>
  );
});

/**
 * Always brings its own `SkeletonGroup`, unlike `MoverRowsSkeleton`, which can leave that to its
 * caller.
 */
export const SetRowsSkeleton = ({ count = 8 }: { count?: number }) => (
  <SkeletonGroup>
    {Array.from({ length: count }, (_, place) => (
      <div key={place} className={styles.setRow}>
        <SkeletonBar width={24} height={24} />
        <RowBody>
          <SkeletonLine className={styles.setName} width="60%" />
          <SkeletonLine className={styles.price} width={56} />
          <span className={styles.setChange}>
            <SkeletonPill sample="+00.0%" />
          </span>
        </RowBody>
      </div>
    ))}
  </SkeletonGroup>
);
