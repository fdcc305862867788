/*
 * Shows the words and the single action of a watchlist notice. The kind of notice decides both: a
 * removal can be undone, while an addition leads to the card's details or to the watchlist picker.
 * Each handler dismisses the notice by its id before it goes on, so that one notice is acted on
 * once.
 */
import { useEffect } from 'react';
import { announce } from '@platform/announce';
import { addToWatchlist, addWatchlistEntries } from '@app/actions/collectionActions';
import { showWatchlistPicker } from '@app/actions/tempActions';
import { openWatchlistVersion } from '@app/lib/sheets/watchlistVersion';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import { dismissNotice, type WatchlistNotice } from '@app/lib/notices/queue';
import { useWatchlist } from '@app/lib/userData/hooks';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import styles from './notices.module.css';

/** Tells that a card was put on a watchlist or taken off, and offers to undo or change it. */
export function WatchlistNoticeContent({ notice }: { notice: WatchlistNotice }) {
  const { id, kind, itemId, removed } = notice;
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // A watchlist that was new when the notice came may have got the backend's id since.
  const watchlistId =
    useAppState(({ tempReducer }) => tempReducer.idAliases[notice.watchlistId]) ?? notice.watchlistId;
  // Empty while the watchlist can't be found, in which case the message is shown without a name.
  const name = useWatchlist(watchlistId)?.name ?? '';

  function choose() {
    dismissNotice(id);
    dispatch(showWatchlistPicker(itemId));
  }
  function undo() {
    if (!watchlistId) return;
    dismissNotice(id);
    // Offline the undo is refused, and the notice is gone by then, so it can't be pressed again.
    if (!onlineOrRefuse()) return;
    // Entries that were recorded at the removal are put back as they were. Without them, the card
    // is simply added anew.
    dispatch(
      removed?.length ? addWatchlistEntries(watchlistId, removed) : addToWatchlist(watchlistId, itemId),
    );
  }

  // Returns a handler instead of acting, since it is called during rendering to bind the entry's
  // id.
  const editVersion = (clientId: string) => () => {
    dismissNotice(id);
    openWatchlistVersion({ mode: 'edit', watchlistId, itemId, clientId });
  };

  const wasAdded = kind === 'added';
  // An addition with a `clientId` names one certain entry, which can be opened for editing;
  // without it only the choice of watchlists can be offered.
  const [label, act] = !wasAdded
    ? ['components.snackbarUndo.undo', undo]
    : notice.clientId
      ? ['components.watchlist.details', editVersion(notice.clientId)]
      : ['components.watchlist.change', choose];
  const message = t(wasAdded ? 'toasts:watchlist.added' : 'toasts:watchlist.removed', { name });
  // Announced separately: screen readers only notice changes in an existing live region, and the pill is new.
  useEffect(() => announce(message), [id, message]);

  return (
    <>
      <Pressable className={styles.message} onPress={choose}>
        {wasAdded ? (
          <MaterialDesignIcons name="star" size={20} color="#fbc02d" />
        ) : (
          <MaterialDesignIcons name="star-outline" size={20} color="var(--subtle-text)" />
        )}
        <CustomText numberOfLines={2}>{message}</CustomText>
      </Pressable>
      <span className={styles.divider} />
      <Pressable className={styles.action} onPress={act}>
        {t(label)}
      </Pressable>
    </>
  );
}
