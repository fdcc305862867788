/** The cards of one of the user's own watchlists. */
import { useMemo } from 'react';
import { useRoute, type RouteProp } from '@react-navigation/core';
import { deleteWatchlist } from '@app/actions/collectionActions';
import { AnalyticsEntryRow, EntryRows } from '@app/components/analytics/EntryRows';
import { CardsFlatList } from '@app/components/cards/CardList';
import { usePullToSync } from '@app/components/lists/usePullToSync';
import { ShareOwnWatchlistButton } from '@app/components/social/ShareLinkMenu';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { ActionMenu } from '@app/components/ui/SelectMenu';
import { useWatchlistActions } from '@app/components/watchlists/useWatchlistActions';
import { useTranslation } from '@app/lib/i18n';
import { useWatchlist, useWatchlistEntries } from '@app/lib/userData/hooks';
import type { EntriesByItem, WatchlistRecord } from '@app/lib/userData/records';
import type { RouteParams } from '@app/navigation/routes';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppState } from '@app/store/useAppState';
import { Unavailable } from '../Unavailable';
import { useLeaveFirst } from '../useLeaveFirst';

/**
 * Looks up the watchlist named by the route and hands it to the header and the cards. If the
 * lookup finds none, a notice takes the place of the whole screen.
 */
export default function Watchlist() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'Watchlist'>>();
  // A missing parameter becomes an empty string, so that the lookups below still receive a string.
  const opened = String(params?.watchlistId ?? '');
  // New watchlists are created under a temporary id, so the id this screen was opened with may
  // since have been replaced. Resolving it from the state follows the list to its current id.
  const watchlistId = useAppState(({ tempReducer }) => resolveAlias(tempReducer.idAliases, opened));
  const watchlist = useWatchlist(watchlistId);
  const { isLeaving, leaveFirst } = useLeaveFirst();
  // Deleting removes the record while this screen may still be on its way out. Rendering nothing
  // in that phase keeps the notice from flashing up.
  if (!watchlist) return isLeaving ? null : <Unavailable text={t('components.watchlist.notFound')} />;
  // The cards are keyed by the id the screen was opened with, not by the resolved one. If the id
  // changes underneath, the list thus stays mounted and keeps its state, such as the scroll
  // position.
  return (
    <>
      <HeaderWatchlist watchlist={watchlist} onDelete={(id) => leaveFirst(deleteWatchlist(id))} />
      <Cards key={opened} watchlistId={watchlist.id} />
    </>
  );
}

interface HeaderProps {
  watchlist: WatchlistRecord;
  /**
   * The screen's handler goes back first and dispatches the deletion after that.
   */
  onDelete: (watchlistId: string) => void;
}

/**
 * The hook returns the menu's actions together with the dialogs they use, so both have to be
 * rendered here.
 */
function HeaderWatchlist({ watchlist, onDelete }: HeaderProps) {
  const { t } = useTranslation();
  const { actions, dialogs } = useWatchlistActions(watchlist, { withClear: true, onDelete });
  return (
    <>
      <AppbarHeader
        start={<BackAction />}
        end={
          <>
            <ShareOwnWatchlistButton watchlistId={watchlist.id} />
            <ActionMenu icon="dots-vertical" accessibilityLabel={t('buttons.edit')} actions={actions} />
          </>
        }
      >
        <HeaderTitleBlock
          title={watchlist.name}
          titleAccessory={
            watchlist.isPrivate && (
              <MaterialDesignIcons
                name="lock-outline"
                size={16}
                accessibilityLabel={t('components.watchlist.privateA11y')}
              />
            )
          }
          subtitle={watchlist.isDefault ? t('components.watchlist.default') : null}
        />
      </AppbarHeader>
      {dialogs}
    </>
  );
}

function Cards({ watchlistId }: { watchlistId: string }) {
  const { t } = useTranslation();
  const entries = useWatchlistEntries(watchlistId);
  // Sorted anew when the entries change; otherwise the list below gets the same array again.
  const ids = useMemo(() => newestFirst(entries), [entries]);
  // Memoised so that the header gets the same props object until the id changes.
  const headerProps = useMemo(() => ({ watchlistId }), [watchlistId]);
  return (
    <CardsFlatList
      {...usePullToSync()}
      cardsArray={ids}
      watchlistId={watchlistId}
      showCount
      ListHeaderComponent={ids.length > 0 ? WatchlistListHeader : undefined}
      headerProps={headerProps}
      emptyText={t('components.watchlist.empty')}
    />
  );
}

/**
 * Defined at module level because a component created during a render would be a new type each
 * time, and React would remount the header.
 */
const WatchlistListHeader = ({ watchlistId }: { watchlistId: string }) => (
  <EntryRows>
    <AnalyticsEntryRow watchlistId={watchlistId} />
  </EntryRows>
);

/** The ids of the items, the latest addition first. An item with several versions counts by its newest. */
function newestFirst(entries: EntriesByItem): string[] {
  // Reduces each item to the time of its latest version: versions added at 100 and 300 count as
  // 300, which puts the item ahead of one added at 200. The 0 keeps Math.max from returning
  // -Infinity for an item without versions.
  const newest = new Map(
    [...entries].map(([itemId, versions]) => [
      itemId,
      Math.max(0, ...Object.values(versions).map(({ addedAt }) => addedAt)),
    ]),
  );
  // Both ids come from the map's own keys, so the lookups can't miss. Items with equal times keep
  // the order of the entries, since the sort is stable.
  return [...newest.keys()].sort((a, b) => newest.get(b)! - newest.get(a)!);
}
