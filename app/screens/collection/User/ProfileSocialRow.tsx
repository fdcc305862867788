import { Suspense, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { FollowCount, followCountStyles } from '@app/components/social/FollowCount';
import { PrivatePill } from '@app/components/social/PrivatePill';
import { SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { useOwnSocial } from '@app/lib/social/ownSocial';
import { getProfileById, type FollowListKind } from '@app/services/social';
import { lazyComponent } from '@app/utils/lazyComponent';
import styles from './ProfileSocialRow.module.css';
import { useOwnAnswer } from './useOwnAnswer';

/** Only those who have a favourite fetch the table of all species. */
const FavoriteChip = lazyComponent(async () => {
  const { FavoriteChip } = await import('@app/components/social/FavoriteChip');
  return { default: FavoriteChip };
});

type Counts = Readonly<Record<FollowListKind, number>>;

async function readCounts(userId: string): Promise<Counts | null> {
  const answer = await getProfileById(userId);
  if (answer.status === 'unavailable') return null;
  const { followerCount, followingCount } = answer.profile;
  if (followerCount == null || followingCount == null) return null;
  return { followers: followerCount, following: followingCount };
}

/** The counts are undefined until there is an answer, and null when the first one didn't come. */
function useOwnCounts(): { userId: string | null; counts: Counts | null | undefined } {
  const [held, setHeld] = useState<{ userId: string; counts: Counts | null }>();
  const userId = useOwnAnswer(readCounts, (userId, counts) =>
    setHeld((held) => (!counts && held?.userId === userId ? held : { userId, counts })),
  );
  return { userId, counts: held?.userId === userId ? held?.counts : undefined };
}

/** How others see the user: what their profile is marked with, and how many follow whom. */
export function ProfileSocialRow() {
  const navigation = useNavigation();
  const { userId, counts } = useOwnCounts();
  const { favoritePokemon = null, isPrivate = false } = useOwnSocial() ?? {};
  const hasBadge = favoritePokemon !== null || isPrivate;
  const hasCounts = userId !== null && counts !== null;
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
