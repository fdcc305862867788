/*
 * Shows the watched versions of one item in two forms: as lines with prices, or as a small chip.
 * Both draw from the same info object and show nothing unless its showLines is set. A tap on a
 * line opens that very entry for editing, while a tap on the chip hands only the item's id to the
 * watchlist picker.
 */
import { showWatchlistPicker } from '@app/actions/tempActions';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { useAppDispatch } from '@app/store/useAppState';
import { WATCHED_COLOR } from './icons/colors';
import type { WatchedVersionsInfo } from './useWatchedVersions';
import { versionLine, watchedA11y, watchedChipLabel } from './versionTexts';
import { openWatchlistVersion } from '@app/lib/sheets/watchlistVersion';
import styles from './lines.module.css';

/**
 * Both the marking of extra lines and the number in the "more" text rest on this, so the two
 * agree. With five versions, the third to fifth are marked and the text says 3.
 */
export const MAX_VERSION_LINES = 2;

/**
 * What both forms need; the lines also take a currency, since only they show prices.
 */
interface Props {
  info: WatchedVersionsInfo;
  disabled?: boolean;
}

/** A line for each version that is watched, with what a copy costs. Tapped, it can be changed. */
export function WatchedVersions({ info, disabled, currency }: Props & { currency: DisplayCurrency }) {
  const { t } = useTranslation();
  // Stands after the hook, which has to run on every render whether or not there is something to
  // show.
  if (!info.showLines) return null;
  const { watchlistId, itemId, hasPrintings, versions } = info;
  // An item can be watched in several versions, so the list and the item alone don't identify the
  // entry; clientId does.
  const edit = (clientId: string) => openWatchlistVersion({ mode: 'edit', watchlistId, itemId, clientId });
  // Zero or negative when all versions fit, in which case the text below is left out.
  const hidden = versions.length - MAX_VERSION_LINES;
  return (
    <div className={styles.lines}>
      {versions.map(({ entry, unitUsd }, place) => {
        // The same text is drawn and spoken, so the label can't drift from what is seen.
        const version = versionLine(t, entry, hasPrintings);
        // Null when there is no price to show: the line then has a dash, and the spoken label says
        // it in words instead.
        const price = formatConvertedPrice(unitUsd, currency);
        return (
          <Pressable
            key={entry.clientId}
            disabled={disabled}
            accessibilityLabel={t('components.watchlist.version.lineA11y', {
              version,
              price: price ?? t('components.watchlist.version.noPrice'),
            })}
            onPress={() => edit(entry.clientId)}
            className={styles.version}
            // Versions beyond the visible lines stay in the document, so that keyboards and screen readers reach them.
            data-extra={place >= MAX_VERSION_LINES || undefined}
          >
            <MaterialDesignIcons name="star" size={12} color={WATCHED_COLOR} />
            <CustomText dir="auto" numberOfLines={1} className={styles.text}>
              {version}
            </CustomText>
            <CustomText tabular dir="ltr" className={styles.amount}>
              {price ?? '–'}
            </CustomText>
          </Pressable>
        );
      })}
      {hidden > 0 && (
        <CustomText aria-hidden className={styles.more}>
          {t('components.cardsFlatlist.moreCopies', { n: hidden })}
        </CustomText>
      )}
    </div>
  );
}

/** A short label of the watched version for a tile's picture. A tap opens the choice of watchlists. */
export function WatchedChip({ info, disabled }: Props) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // Must stay below both hooks, so that their number is the same when showLines changes between
  // renders.
  if (!info.showLines) return null;
  return (
    <Pressable
      disabled={disabled}
      accessibilityLabel={watchedA11y(t, info)}
      onPress={() => dispatch(showWatchlistPicker(info.itemId))}
      className={styles.chip}
    >
      <MaterialDesignIcons name="star" size={12} color={WATCHED_COLOR} />
      <CustomText numberOfLines={1}>{watchedChipLabel(info)}</CustomText>
    </Pressable>
  );
}
