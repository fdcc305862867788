/** Finds collectors by their names, as they are typed. Before that it offers those who were looked at last. */
import { useRef, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { motion } from '@platform/motion';
import { ErrorRetryState } from '@app/components/social/ErrorRetryState';
import { UserRow, UserRowSkeleton } from '@app/components/social/UserRow';
import { Button } from '@app/components/ui/Button';
import { FlatList, ScrollView } from '@app/components/ui/scroll';
import { BackSearchHeader } from '@app/components/ui/SearchBar';
import { useHeardCount } from '@app/components/ui/SearchBar/useHeard';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { followStamp, reconcileCards, useUnblocked } from '@app/lib/social/followStore';
import { clearRecentProfiles, removeRecentProfile, useRecentProfiles } from '@app/lib/social/recentProfiles';
import { searchTerm } from '@app/lib/social/searchTerm';
import { recordSocialFault, searchUsers, SocialError, type UserCard } from '@app/services/social';
import styles from './people.module.css';

/** The lengths of a name that can be searched, in 16-bit units. */
const MIN_QUERY_CHARS = 2;
/**
 * Both bounds are inclusive and apply to the result of searchTerm, not to the raw text: 2 and 30
 * units are searched, 1 and 31 are not.
 */
const MAX_QUERY_CHARS = 30;

interface Found {
  /**
   * 'idle' puts the recent profiles on screen, and each other status shows the result list. 'ok'
   * with no users also stands for a text that is too long to search.
   */
  status: 'idle' | 'loading' | 'ok' | 'error' | 'rate_limited';
  /** While a search runs, those of the one before. */
  users: readonly UserCard[];
}

/**
 * One shared array, so that the empty state has the same identity on every render.
 */
const NOTHING: readonly UserCard[] = [];

/**
 * Keeps the typed text and what was found for it. Each change of text goes through type, which
 * clears the results, starts a request or leaves things as they are. There is no delay between
 * typing and asking, so several requests can be under way, and latest decides whose answer counts.
 */
function useUserSearch() {
  const [text, setText] = useState('');
  const [found, setFound] = useState<Found>({ status: 'idle', users: NOTHING });
  /** The number of the latest request: answers to earlier ones are stale. */
  const latest = useRef(0);
  // The term that is being searched or was answered last, undefined after a reset or a failure. It
  // lives in a ref because type must see the new value at once, and nothing on screen depends on
  // it.
  const searched = useRef<string>(undefined);

  function reset(status: Found['status']) {
    // Moves the number on although no request starts, so that an answer still under way no longer
    // matches and cannot fill a list that was just cleared.
    latest.current++;
    searched.current = undefined;
    setFound({ status, users: NOTHING });
  }

  async function search(term: string) {
    // Request 1 for "pi" holds 1; typing "pik" makes latest 2. If the answer for "pi" comes last,
    // 1 !== 2 and it is dropped.
    const request = ++latest.current;
    searched.current = term;
    // Keeps the earlier users, so the list does not blink empty between two searches. The skeleton
    // thus appears just when there are no rows to keep.
    setFound(({ users }) => ({ status: 'loading', users }));
    // Taken before the request leaves, so that the stamp predates any follow or unfollow made
    // while the answer is on its way.
    const since = followStamp();
    try {
      const users = await searchUsers(term);
      if (request !== latest.current) return;
      reconcileCards(users, since);
      setFound({ status: 'ok', users });
    } catch (error) {
      // A failure of an outdated request is neither recorded nor shown: a newer search or a reset
      // has already taken its place.
      if (request !== latest.current) return;
      recordSocialFault(error);
      // Forgets the text, so that it can be searched again.
      searched.current = undefined;
      const isTooFast = error instanceof SocialError && error.kind === 'rate_limited';
      setFound(({ users }) => ({ status: isTooFast ? 'rate_limited' : 'error', users }));
    }
  }

  return {
    text,
    found,
    // Goes straight to search, without the length checks and the comparison in type. The screen
    // offers it after a failure, when the text has already passed them.
    retry: () => void search(searchTerm(text)),
    type(text: string) {
      setText(text);
      const term = searchTerm(text);
      // Too short goes back to idle, and too long counts as answered with no users, so "no
      // results" appears without a request. Between the bounds, a change that leaves the term the
      // same sends nothing.
      if (term.length < MIN_QUERY_CHARS) reset('idle');
      else if (term.length > MAX_QUERY_CHARS) reset('ok');
      else if (term !== searched.current) void search(term);
    },
  };
}

export default function SearchUsers() {
  const { t } = useTranslation();
  const { goBack } = useNavigation();
  const { text, found, retry, type } = useUserSearch();
  // Applied on each render rather than when the answer is stored, so a change in what useUnblocked
  // returns reaches a list that is already on screen.
  const users = useUnblocked(found.users);
  // After a failure found.users still holds the earlier rows. The list gets NOTHING instead, which
  // makes it show its empty content, and that is where the error and the retry are.
  const hasFailed = found.status === 'error' || found.status === 'rate_limited';
  // The count stays undefined until a search is answered, so that the leftover rows of an earlier
  // search are not counted for the new text.
  useHeardCount({
    query: text,
    count: found.status === 'ok' ? users.length : undefined,
    label: t('screens:searchUsers.collectors'),
    none: t('screens:searchUsers.noResults'),
  });
  return (
    <>
      <BackSearchHeader
        autoFocus
        value={text}
        onChangeText={type}
        placeholder={t('screens:searchUsers.searchPlaceholder')}
        onBack={goBack}
      />
      {found.status === 'idle' ? (
        <RecentProfiles hint={text.trim() ? 'minCharsHint' : 'idleHint'} />
      ) : (
        <FlatList
          data={hasFailed ? NOTHING : users}
          keyExtractor={({ userId }) => userId}
          rowHeight={60}
          renderItem={(user) => <UserRow user={user} />}
          empty={<NoUsers status={found.status} onRetry={retry} />}
        />
      )}
    </>
  );
}

/**
 * What the list shows in place of rows. The cases before the last return cover loading and both
 * failures; what falls through is a search that was answered without users.
 */
function NoUsers({ status, onRetry }: { status: Found['status']; onRetry: () => void }) {
  const { t } = useTranslation();
  if (status === 'loading') return <UserRowSkeleton />;
  if (status === 'error') return <ErrorRetryState onRetry={onRetry} />;
  // Being too fast gets a message without a retry button. The next change of the text searches
  // again, as the failure cleared the remembered term.
  if (status === 'rate_limited')
    return (
      <div className={styles.empty} role="alert">
        {t('screens:searchUsers.rateLimited')}
      </div>
    );
  return (
    <div className={styles.empty}>
      <CustomText as="p" className={styles.emptyTitle}>
        {t('screens:searchUsers.noResults')}
      </CustomText>
      <CustomText as="p">{t('screens:searchUsers.noResultsSubtitle')}</CustomText>
    </div>
  );
}

/**
 * With 'forwards' the row stays at height 0 and invisible after the animation. Without it the row
 * would spring back to full size until it is removed from the store.
 */
const LEAVING: KeyframeAnimationOptions = { duration: 150, easing: 'ease-out', fill: 'forwards' };

/** The row fades and those below it close up; then it is gone for good. */
async function removeSlowly(row: HTMLElement | null, userId: string) {
  // With no element, or when the user wants less motion, the profile is removed at once.
  if (row && !motion.reduced) {
    // Starts from the measured height in pixels, because a height of auto cannot be animated to 0.
    const fade = row.animate(
      [
        { blockSize: `${row.offsetHeight}px`, opacity: 1 },
        { blockSize: 0, opacity: 0 },
      ],
      LEAVING,
    );
    // finished rejects if the animation is cancelled. Swallowing that lets the removal below go
    // ahead in any case.
    await fade.finished.catch(() => {});
  }
  removeRecentProfile(userId);
}

function RecentProfiles({ hint }: { hint: 'idleHint' | 'minCharsHint' }) {
  const { t } = useTranslation();
  const users = useRecentProfiles();
  // The mounted rows by userId, from which onRemove finds the element to animate.
  const rows = useRef(new Map<string, HTMLElement>());
  return (
    <ScrollView>
      {users.length === 0 ? (
        <CustomText as="p" className={styles.empty}>
          {t(`screens:searchUsers.${hint}`)}
        </CustomText>
      ) : (
        <div className={styles.recentHead}>
          <CustomText as="h2" variant="section">
            {t('screens:searchUsers.recent')}
          </CustomText>
          <Button
            compact
            accessibilityLabel={t('screens:searchUsers.clearRecentA11y')}
            onPress={clearRecentProfiles}
          >
            {t('screens:searchUsers.clearRecent')}
          </Button>
        </div>
      )}
      {users.map((user) => (
        <div
          key={user.userId}
          ref={(row) => {
            if (row) rows.current.set(user.userId, row);
            // React runs this cleanup when the row goes away, and also before it attaches the new
            // callback of a later render, so the map does not hold on to removed elements.
            return () => void rows.current.delete(user.userId);
          }}
          className={styles.recent}
        >
          <UserRow
            user={user}
            onRemove={({ userId }) => void removeSlowly(rows.current.get(userId) ?? null, userId)}
          />
        </div>
      ))}
    </ScrollView>
  );
}
