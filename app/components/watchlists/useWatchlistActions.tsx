/*
 * Builds the menu entries for one watchlist of the user, along with the dialogs that those entries
 * open. The entries are put together at each render from the record, the caller's options and
 * whether the list holds anything. Clearing and deleting go through a question first, and their
 * commands leave only from its confirm callback; editing opens the name dialog, which hands its
 * result to `edit`. The caller has to render `dialogs`, or the entries that ask something would
 * show nothing.
 */
import { useState, type ReactNode } from 'react';
import {
  clearWatchlist,
  deleteWatchlist,
  renameWatchlist,
  setDefaultWatchlist,
  setWatchlistPrivate,
} from '@app/actions/collectionActions';
import { useShareDialogs } from '@app/components/social/useShareDialogs';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import type { MenuAction } from '@app/components/ui/SelectMenu';
import { useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import { tellDone } from '@app/lib/notices/tellDone';
import { shareOwnWatchlist } from '@app/lib/sharing/shareLinks';
import { useWatchlistEntries } from '@app/lib/userData/hooks';
import type { WatchlistRecord } from '@app/lib/userData/records';
import { useAppDispatch } from '@app/store/useAppState';
import { WatchlistNameDialog } from './WatchlistNameDialog';

interface Options {
  /** Adds sharing, for screens that have no share button. */
  withShare?: boolean;
  /**
   * Adds clearing, which still appears only while the watchlist has entries.
   */
  withClear?: boolean;
  /** In place of the command, for a screen that would lose what it shows. */
  onDelete?: (watchlistId: string) => void;
}

interface WatchlistActions {
  actions: MenuAction[];
  /** The dialogs of the actions, which the caller has to render. */
  dialogs: ReactNode;
}

/** The actions on one of the user's own watchlists. */
export function useWatchlistActions(
  watchlist: WatchlistRecord | undefined,
  { withShare, withClear, onDelete }: Options = {},
): WatchlistActions {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // This and the other hooks stand before the early return, since React needs the same hooks in
  // the same order at each render, even when the record is missing.
  const hasCards = useWatchlistEntries(watchlist?.id).size > 0;
  const [isEditing, setEditing] = useState(false);
  const { confirm, dialog } = useConfirmDialog();
  const sharing = useShareDialogs();
  if (!watchlist) return { actions: [], dialogs: null };

  const { id, name, isDefault, isPrivate } = watchlist;
  // The order here is the order in the menu. An option that is off leaves false or undefined in
  // its place, which the filter at the end removes.
  const actions: (MenuAction | false | undefined)[] = [
    { title: t('buttons.edit'), icon: 'pencil-outline', onPress: () => setEditing(true) },
    withShare && {
      title: t('buttons.share'),
      icon: 'share-variant',
      onPress: () => void shareOwnWatchlist(id, sharing.asksFor('sheet')),
    },
    {
      title: t(`components.watchlist.${isDefault ? 'clearDefault' : 'setDefault'}`),
      icon: isDefault ? 'star-off-outline' : 'star-outline',
      onPress() {
        // Checked first, so that a refusal neither sends the command nor tells the user that it is
        // done.
        if (!onlineOrRefuse()) return;
        // Null takes the default away without naming another list.
        dispatch(setDefaultWatchlist(isDefault ? null : id));
        tellDone();
      },
    },
    withClear &&
      hasCards && {
        title: t('components.headerWishlist.clearWatchlist'),
        icon: 'playlist-remove',
        // The connection is checked before the question, so nobody confirms a step that is then
        // refused.
        onPress: () =>
          onlineOrRefuse() &&
          confirm({
            title: t('components.headerWishlist.clearWatchlist'),
            body: t('components.headerWishlist.clearWatchlistConfirm'),
            confirmText: t('buttons.yes'),
            onConfirm: () => void dispatch(clearWatchlist(id)),
          }),
      },
    {
      title: t('components.watchlist.delete'),
      icon: 'delete-outline',
      destructive: true,
      onPress: () =>
        onlineOrRefuse() &&
        confirm({
          title: t('components.watchlist.delete'),
          body: t('components.watchlist.deleteConfirm', { name }),
          confirmText: t('buttons.delete'),
          destructive: true,
          // With `onDelete` nothing is dispatched here: the caller has to see to the deletion
          // itself.
          onConfirm: () => (onDelete ? onDelete(id) : void dispatch(deleteWatchlist(id))),
        }),
    },
  ];

  // Name and privacy are separate commands, and each is sent only if it changed. Keeping the name
  // but going from public to private sends just `setWatchlistPrivate`.
  function edit(newName: string, nowPrivate: boolean) {
    // While `isPrivate` is null there is nothing to compare with, and the dialog's choice isn't
    // sent.
    const changesPrivacy = isPrivate !== null && nowPrivate !== isPrivate;
    if (newName !== name) dispatch(renameWatchlist(id, newName));
    if (changesPrivacy) dispatch(setWatchlistPrivate(id, nowPrivate));
    // One notice, even when both commands were sent, and none when nothing changed.
    if (newName !== name || changesPrivacy) tellDone();
    setEditing(false);
  }

  return {
    actions: actions.filter((action) => action !== false && action !== undefined),
    dialogs: (
      <>
        <WatchlistNameDialog
          visible={isEditing}
          title={t('components.watchlist.editTitle')}
          initialName={name}
          initialPrivate={isPrivate}
          onSubmit={edit}
          onDismiss={() => setEditing(false)}
        />
        {dialog}
        {sharing.dialog}
      </>
    ),
  };
}
