/** One of the user's lists, with its worth and its cards. */
import { useMemo, type ComponentProps } from 'react';
import { useRoute, type RouteProp } from '@react-navigation/core';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { ShareOwnListButton } from '@app/components/social/ShareLinkMenu';
import { CardsFlatList } from '@app/components/cards/CardList';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import { usePullToSync } from '@app/components/lists/usePullToSync';
import { useTranslation } from '@app/lib/i18n';
import { useListItemIds, useListMeta } from '@app/lib/userData/hooks';
import type { RouteParams } from '@app/navigation/routes';
import { resolveAlias } from '@app/store/sync/keys';
import { useAppState } from '@app/store/useAppState';
import { Unavailable } from '../Unavailable';
import { useLeaveFirst } from '../useLeaveFirst';
import { CollectionListHeader } from './CollectionListHeader';
import { ListEditModal } from './ListEdit';

/**
 * Finds the list that the route names and hands it to `Cards`. Without a list it shows a notice,
 * or nothing if the screen is just being left.
 */
export default function CollectionList() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'CollectionList'>>();
  // The id as the route gave it. It stays the same when the list gets its new id, which only
  // `listId` below follows.
  const opened = String(params?.listId ?? '');
  // A list that was just made gets another id when the backend has it.
  const listId = useAppState(({ tempReducer }) => resolveAlias(tempReducer.idAliases, opened));
  const list = useListMeta(listId);
  // `isLeaving` tells a list that the user has just deleted from one that can't be found. In the
  // first case the list is gone while the screen may still be there, and the notice would flash up
  // on the way out.
  const { isLeaving, leaveFirst } = useLeaveFirst();
  const username = useAppState(({ loginReducer }) => loginReducer.username);
  // The key is the id from the route, not the resolved one. When a new list changes its id,
  // `Cards` thus stays mounted and keeps its state, such as an open edit dialog or the last known
  // worth. Another list in the route mounts it anew.
  if (list) return <Cards key={opened} list={list} leaveFirst={leaveFirst} />;
  return isLeaving ? null : <Unavailable title={username} text={t('screens:collectionList.unavailable')} />;
}

/**
 * Takes the same props as the edit button, to which it passes both on.
 */
function Cards({ list, leaveFirst }: ComponentProps<typeof ListEditModal>) {
  const ids = useListItemIds(list.id);
  const photoURL = useAppState(({ loginReducer }) => loginReducer.photoURL);
  const username = useAppState(({ loginReducer }) => loginReducer.username);
  // Keeps the same object until the list or its ids change, so that a render for another reason,
  // such as a new profile picture, doesn't hand the card list new header props.
  const headerProps = useMemo(() => ({ list, cardsArray: ids }), [list, ids]);
  return (
    <>
      <AppbarHeader
        start={<BackAction />}
        end={
          <>
            {username && <ShareOwnListButton listId={list.id} />}
            <ListEditModal list={list} leaveFirst={leaveFirst} />
          </>
        }
      >
        <HeaderTitleBlock
          title={username}
          subtitle={list.name}
          leading={<AvatarBasic photoURL={photoURL} size={40} />}
        />
      </AppbarHeader>
      <CardsFlatList
        {...usePullToSync()}
        isCollection
        listId={list.id}
        cardsArray={ids}
        ListHeaderComponent={CollectionListHeader}
        headerProps={headerProps}
      />
    </>
  );
}
