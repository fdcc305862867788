/*
 * Brings together two independent sources: the follow counts, queried here for the synced user id,
 * and the user's own social record, which supplies the badges. Either half can appear without the
 * other, and the row disappears when there is neither. The counts go through a skeleton while they
 * are awaited, and are left out altogether once the query reports an error.
 */
import { Suspense } from 'react';
import { useNavigation } from '@react-navigation/core';
import { FollowCount, followCountStyles } from '@app/components/social/FollowCount';
import { PrivatePill } from '@app/components/social/PrivatePill';
import { SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { useReloadableQuery } from '@app/lib/query';
import { readFollowCounts } from '@app/lib/social/followCounts';
import { useOwnSocial } from '@app/lib/social/ownSocial';
import { useSyncedUserId } from '@app/lib/userData/joinHooks';
import { recordSocialFault } from '@app/services/social';
import { lazyComponent } from '@app/utils/lazyComponent';
import styles from './ProfileSocialRow.module.css';

/** Loaded on demand, since the chip needs the table of all species. */
const FavoriteChip = lazyComponent(async () => {
  // The module exports the chip by name, while a lazily loaded component is expected as the
  // default export, hence the rewrapping.
  const { FavoriteChip } = await import('@app/components/social/FavoriteChip');
  return { default: FavoriteChip };
});

/** How others see the user: what their profile is marked with, and how many follow whom. */
export function ProfileSocialRow() {
  const navigation = useNavigation();
  const userId = useSyncedUserId();
  // Without a user id this resolves to null and sends no request. Null also stands for counts
  // still awaited, so hasCounts checks the id separately to keep a skeleton from waiting for
  // nothing.
  const { data: counts, error } = useReloadableQuery(
    async () => (userId === null ? null : readFollowCounts(userId)),
    null,
    [userId],
    { maxAge: 60_000, onError: recordSocialFault },
  );
  // Until the record is known, the empty object lets both defaults apply, so no badge is shown.
  const { favoritePokemon = null, isPrivate = false } = useOwnSocial() ?? {};
  const hasBadge = favoritePokemon !== null || isPrivate;
  // An error counts as having no counts, since the skeleton would otherwise stay after a failed
  // first request.
  const hasCounts = userId !== null && !error;
  // Has to come after the hooks above, because React needs them called in the same order on each
  // render.
  if (!hasBadge && !hasCounts) return null;
  return (
    <div className={styles.row}>
      <div className={styles.badges}>
        {favoritePokemon !== null && (
          <Suspense>
            <FavoriteChip pokemonId={favoritePokemon} pressable />
          </Suspense>
        )}
        {isPrivate && <PrivatePill />}
      </div>
      {hasCounts &&
        (counts ? (
          <div className={styles.counts}>
            {(['followers', 'following'] as const).map((kind) => (
              <FollowCount
                key={kind}
                stacked
                kind={kind}
                count={counts[kind]}
                onPress={() => navigation.navigate('FriendsList', { userId, kind })}
              />
            ))}
          </div>
        ) : (
          <SkeletonGroup className={styles.counts}>
            {[0, 1].map((column) => (
              <div key={column} className={styles.awaited}>
                <SkeletonLine className={followCountStyles.stackedValue} width={32} />
                <SkeletonLine className={followCountStyles.stackedLabel} width={60} />
              </div>
            ))}
          </SkeletonGroup>
        ))}
    </div>
  );
}
