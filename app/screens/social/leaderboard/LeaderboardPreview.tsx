/*
 * Shows the first places of the leaderboards on the discover pane, with a control for the scope
 * and a button on each board that opens it in full. readPreview turns the choice into one Preview,
 * reading the boards of a scope together and dropping the empty ones. Before the user chooses, the
 * section may pick the scope itself or leave itself out; afterwards it stays and explains an empty
 * or failed answer. Blocked users are taken out last, when a board is drawn.
 */
import { useState, type ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { Button } from '@app/components/ui/Button';
import { SkeletonBar, SkeletonGroup, SkeletonLine, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useUnblocked } from '@app/lib/social/followStore';
import { useDiscoverRead, type DiscoverRefresh } from '@app/lib/social/useDiscoverRead';
import {
  getLeaderboard,
  SCOPE_BOARDS,
  type LeaderboardBoard,
  type LeaderboardEntry,
  type LeaderboardScope,
} from '@app/services/social';
import { useAppState } from '@app/store/useAppState';
import homeStyles from '../home/home.module.css';
import { formatLeaderboardMetric } from './format';
import { LeaderboardRow, LeaderboardRowSkeleton } from './LeaderboardRow';
import { ScopeControl } from './ScopeControl';
import styles from './leaderboard.module.css';

/**
 * Both the number of places requested and the number of skeleton rows, so that a full board takes
 * the room its placeholder held.
 */
const PLACES = 3;

/**
 * Translation keys, not texts. The Record type makes the compiler ask for a title whenever a board
 * is added.
 */
const TITLES: Readonly<Record<LeaderboardBoard, string>> = {
  value: 'screens:leaderboard.boardValue',
  unique: 'screens:leaderboard.boardUnique',
  adds_month: 'screens:leaderboard.boardAddsMonth',
  sets: 'screens:leaderboard.boardSets',
};

interface Preview {
  /**
   * The scope that was really read, which under 'auto' can be either one.
   */
  scope: LeaderboardScope;
  /** Only boards with at least one collector. */
  boards: { board: LeaderboardBoard; entries: readonly LeaderboardEntry[] }[];
}

async function readScope(scope: LeaderboardScope): Promise<Preview> {
  // The boards are read at once and keep the order of SCOPE_BOARDS, whichever answers first. If
  // one read fails the whole preview fails, so a partial set is never shown as complete.
  const boards = await Promise.all(
    SCOPE_BOARDS[scope].map(async (board) => {
      const { entries } = await getLeaderboard(board, scope, PLACES);
      return { board, entries };
    }),
  );
  // With four boards read and one of them empty, three remain. If all are empty the list is too,
  // which callers take as a scope without rankings.
  return { scope, boards: boards.filter(({ entries }) => entries.length > 0) };
}

/** Until the user has chosen, they see everybody, or their friends where nobody else takes part. */
async function readPreview(choice: LeaderboardScope | 'auto'): Promise<Preview> {
  // An explicit choice is never swapped for the other scope, even when it turns out empty. Only
  // 'auto' falls back, and the friends are read just when the global boards are all empty, which
  // costs a second round of requests.
  if (choice !== 'auto') return readScope(choice);
  const everybody = await readScope('global');
  return everybody.boards.length > 0 ? everybody : readScope('friends');
}

/**
 * Someone who is on two boards appears twice in this list.
 */
const usersOf = ({ boards }: Preview) => boards.flatMap(({ entries }) => entries.map(({ user }) => user));

/** The first places of every board. A community of nobody has none, and then nothing is said. */
export function LeaderboardPreview({ refresh }: { refresh: DiscoverRefresh }) {
  const { t } = useTranslation();
  const [choice, setChoice] = useState<LeaderboardScope | 'auto'>('auto');
  const { answer, retry } = useDiscoverRead(readPreview, choice, usersOf, refresh);
  const preview = answer === 'error' ? null : answer;
  // Under 'auto' the section can still vanish: an error or an empty answer draws nothing. After a
  // choice these returns are skipped, because the scope control has to stay for the user to switch
  // back.
  if (choice === 'auto') {
    if (answer === null) return <PreviewSkeleton />;
    if (!preview?.boards.length) return null;
  }
  // The assertion holds because the returns above leave 'auto' only with a loaded preview. The
  // control then marks the scope that was read, so a fallback shows friends as selected.
  const scope = choice === 'auto' ? preview!.scope : choice;
  return (
    <section className={homeStyles.section}>
      <CustomText as="h2" variant="title" numberOfLines={1}>
        {t('screens:social.leaderboardsTitle')}
      </CustomText>
      <ScopeControl scope={scope} onChange={setChoice} />
      {answer === null && (
        <SkeletonGroup>
          <BoardSkeleton />
        </SkeletonGroup>
      )}
      {answer === 'error' && (
        <Notice text={t('social.errorTitle')}>
          <Button compact onPress={retry}>
            {t('social.retry')}
          </Button>
        </Notice>
      )}
      {preview && preview.boards.length === 0 && <Notice text={t('screens:social.noRankings')} />}
      {preview && preview.boards.length > 0 && (
        <div className={`${homeStyles.rail} ${styles.boards}`}>
          {preview.boards.map(({ board, entries }) => (
            <Board key={board} {...{ board, entries, scope }} />
          ))}
        </div>
      )}
    </section>
  );
}

const Notice = ({ text, children }: { text: string; children?: ReactNode }) => (
  <div className={styles.notice} role="status">
    <CustomText variant="bodyMedium">{text}</CustomText>
    {children}
  </div>
);

interface BoardProps {
  board: LeaderboardBoard;
  entries: readonly LeaderboardEntry[];
  scope: LeaderboardScope;
}

/**
 * Passes its scope along with the board, so that the full leaderboard opens on the same ranking
 * that was previewed here.
 */
function Board({ board, entries, scope }: BoardProps) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const title = t(TITLES[board]);
  // Filtered at drawing time, so blocking someone needs no new read. The remaining rows keep their
  // own ranks.
  const shown = useUnblocked(entries);
  return (
    <div className={styles.board}>
      <div className={styles.boardHead}>
        <CustomText as="h3" variant="section" numberOfLines={2}>
          {title}
        </CustomText>
        <Button
          compact
          accessibilityLabel={t('screens:social.seeAllA11y', { board: title })}
          onPress={() => navigate('Leaderboard', { board, scope })}
          className={styles.seeAll}
        >
          {t('screens:social.seeAll')}
        </Button>
      </div>
      {shown.map(({ rank, user, metric }) => (
        <LeaderboardRow
          key={user.userId}
          compact
          rank={rank}
          user={user}
          metric={formatLeaderboardMetric(board, metric, currency)}
        />
      ))}
    </div>
  );
}

/**
 * Used alone after a change of scope, when title and control are already on the page, and inside
 * PreviewSkeleton for the first load.
 */
const BoardSkeleton = () => (
  <div className={styles.board}>
    <div className={styles.boardHead}>
      <SkeletonLine variant="section" width={120} />
    </div>
    <LeaderboardRowSkeleton compact rows={PLACES} />
  </div>
);

/**
 * Holds the place of the title, the scope control and one board while the first answer is awaited.
 */
const PreviewSkeleton = () => (
  <SkeletonGroup className={homeStyles.section}>
    <SkeletonLine variant="title" width={120} />
    <SkeletonBar width="100%" height={42} radius={SKELETON_RADIUS.card} />
    <BoardSkeleton />
  </SkeletonGroup>
);
