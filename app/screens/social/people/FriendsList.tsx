/** Who follows somebody, and whom they follow. */
import { useState } from 'react';
import { useRoute, type RouteProp } from '@react-navigation/core';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { SegmentedTabs } from '@app/components/ui/Segments';
import { useTranslation } from '@app/lib/i18n';
import type { RouteParams } from '@app/navigation/routes';
import type { FollowListKind } from '@app/services/social';
import { liveValue } from '@app/utils/liveValue';
import { FollowTab } from './FollowTab';
import styles from './people.module.css';

/**
 * The order of the tabs. Each value is also the last part of its label's translation key, as in
 * screens:friendsList.followers.
 */
const KINDS: readonly FollowListKind[] = ['followers', 'following'];

export default function FriendsList() {
  const { t } = useTranslation();
  const { params } = useRoute<RouteProp<RouteParams, 'FriendsList'>>();
  const { userId = '', k } = params ?? {};
  // The route picks just the tab shown at first, and anything but 'following' gives followers.
  // Later changes of params.kind do not move it, since useState reads its argument on the first
  // render alone.
  const [kind, setKind] = useState<FollowListKind>(params?.kind === 'following' ? 'following' : 'followers');
  // Made once by the initializer and shared: FollowTab and the shadow under the header get the
  // same object. No setter is kept, as the object itself is never replaced.
  const [scrollY] = useState(() => liveValue(0));
  // FollowTab's key joins kind, userId and k, so a change in one of them mounts a new tab instead
  // of carrying state from one list into another.
  return (
    <>
      <AppbarHeader flat start={<BackAction />}>
        <HeaderTitleBlock title={t('navigation.headers.friendsList')} />
      </AppbarHeader>
      <div className={styles.tabs}>
        <SegmentedTabs
          options={KINDS.map((value) => ({ value, label: t(`screens:friendsList.${value}`) }))}
          value={kind}
          onChange={setKind}
        />
      </div>
      <HeaderScrollShadow scrollY={scrollY} />
      <FollowTab key={`${kind}/${userId}/${k ?? ''}`} {...{ userId, kind, scrollY }} viewerKey={k ?? null} />
    </>
  );
}
