/*
 * Shows a rail of people to follow, each with a reason and a follow button. Suggestions cached for
 * the user seed the read, and a fresh answer is cached again for the next time. The answer then
 * passes through pickSuggested, which weighs it against the previous pick and the people already
 * followed, and through useUnblocked before it is drawn. A skeleton stands in while there is no
 * answer, and the section disappears on an error or when nobody is left.
 */
import { useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { FollowButton } from '@app/components/social/FollowButton';
import { displayName } from '@app/components/social/names';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation, type Translate } from '@app/lib/i18n';
import { useFollowingCount, useFollowingSet, useUnblocked } from '@app/lib/social/followStore';
import { pickSuggested, type SuggestedPick } from '@app/lib/social/suggestedPick';
import {
  hasFreshSuggestions,
  readCachedSuggestions,
  storeSuggestions,
  SUGGESTIONS_TTL_MS,
} from '@app/lib/social/suggestions';
import { DISCOVER_REFRESH_MS, useDiscoverRead, type DiscoverRefresh } from '@app/lib/social/useDiscoverRead';
import { getSuggestions, type SuggestedUser } from '@app/services/social';
import { useAppState } from '@app/store/useAppState';
import styles from './home.module.css';

const ASKED_FOR = 30;
/**
 * Shared with the skeleton, so that the picture's placeholder has the same size.
 */
const AVATAR = 56;

/**
 * Stores only after a successful answer, so a failed read leaves the cached suggestions as they
 * were. Without a user there is no key to store them under.
 */
async function readSuggestions(userId: string | null): Promise<SuggestedUser[]> {
  const users = await getSuggestions(ASKED_FOR);
  if (userId) storeSuggestions(userId, users);
  return users;
}

/**
 * One constant array, so that the hook below gets the same reference on each render without a
 * pick.
 */
const NOBODY: readonly SuggestedUser[] = [];

const everybody = (users: readonly SuggestedUser[]) => users;

/** Collectors whom the user may like to follow, and why. */
export function SuggestedCollectors({ refresh }: { refresh: DiscoverRefresh }) {
  const { t } = useTranslation();
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  // Read once on mount; later writes to the cache don't change the seed.
  const [seed] = useState(() => uid && readCachedSuggestions(uid));
  const { answer } = useDiscoverRead(readSuggestions, uid, everybody, refresh, {
    seed: seed || null,
    // A function, so that freshness is judged when the age is asked for and not when the component
    // renders.
    maxAge: () => (hasFreshSuggestions(uid) ? SUGGESTIONS_TTL_MS : DISCOVER_REFRESH_MS),
  });
  const following = useFollowingSet();
  // An empty following set can mean nobody or not loaded yet; this flag tells the two apart.
  const knowsFollows = useFollowingCount() !== null;
  const [pick, setPick] = useState<SuggestedPick<SuggestedUser> | null>(null);
  // Hooks have to run before the early returns, so this reads the pick from state and not the one
  // computed below.
  const users = useUnblocked(pick?.users ?? NOBODY);
  if (answer === null) return <SuggestedSkeleton />;
  if (answer === 'error') return null;
  const current = pickSuggested(answer, pick, following, knowsFollows);
  // Has to come before the check for an empty list: on the first answer the pick is still null and
  // users is empty, so returning first would leave the pick unset for good. React renders again
  // with the new pick. pickSuggested must hand back the same object when nothing changes, or this
  // would repeat without end.
  if (current !== pick) setPick(current);
  if (users.length === 0) return null;
  return (
    <section className={styles.section}>
      <CustomText as="h2" variant="title">
        {t('screens:social.suggestedTitle')}
      </CustomText>
      {/* The key scrolls back to the start with new suggestions: scroll anchoring would follow a user who is still
          there. */}
      <div key={current.round} className={styles.rail}>
        {users.map((user) => (
          <SuggestionCard key={user.userId} user={user} />
        ))}
      </div>
    </section>
  );
}

/**
 * A count of 0 or none falls through to the popular text, so 'friends' with 0 never claims any
 * friends, while 'sets' with 4 names the four.
 */
function reasonOf({ reason, reasonCount: count }: SuggestedUser, t: Translate): string {
  if (count && reason === 'friends') return t('screens:social.reasonFriends', { count });
  if (count && reason === 'sets') return t('screens:social.reasonSets', { count });
  return t('screens:social.reasonPopular');
}

/**
 * The pressable is an empty sibling that carries the whole label, which is why the visible name
 * and reason are hidden from screen readers. The follow button stays outside it, since buttons
 * must not be nested.
 */
function SuggestionCard({ user }: { user: SuggestedUser }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { userId, username, usernameHidden, avatar, followsViewer } = user;
  const name = displayName(user, t);
  const reason = reasonOf(user, t);
  return (
    <div className={styles.suggestion} data-testid={`suggestion-${userId}`}>
      <Pressable
        accessibilityLabel={`${name}, ${reason}`}
        onPress={() => navigate('Profile', { userId })}
        className={styles.suggestionPress}
      />
      <AvatarBasic photoURL={avatar} size={AVATAR} />
      <CustomText
        aria-hidden
        dir="auto"
        numberOfLines={1}
        className={styles.suggestionName}
        data-hidden={usernameHidden || undefined}
      >
        {name}
      </CustomText>
      <CustomText aria-hidden numberOfLines={2} className={styles.suggestionReason}>
        {reason}
      </CustomText>
      <div className={styles.suggestionFollow}>
        <FollowButton
          userId={userId}
          followsViewer={followsViewer === true}
          isPrivate={false}
          username={usernameHidden ? null : username}
          size="small"
        />
      </div>
    </div>
  );
}

/**
 * Built from the classes of the real cards, so that the rail keeps its shape when they arrive.
 */
const SuggestedSkeleton = () => (
  <SkeletonGroup className={styles.section}>
    <SkeletonLine variant="title" width={176} />
    <div className={styles.rail}>
      {Array.from({ length: 3 }, (_, place) => (
        <div key={place} className={styles.suggestion}>
          <SkeletonBar width={AVATAR} height={AVATAR} radius={SKELETON_RADIUS.pill} />
          <SkeletonLine className={styles.suggestionName} width={88} />
          <div className={styles.suggestionReason}>
            <SkeletonLine variant="caption" width={112} />
          </div>
          <div className={styles.suggestionFollow}>
            <SkeletonBar width={60} height={40} radius={SKELETON_RADIUS.pill} />
          </div>
        </div>
      ))}
    </div>
  </SkeletonGroup>
);
