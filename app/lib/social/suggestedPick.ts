/** Which of the suggested collectors are shown, and in which order. */
import { shuffledPick } from './suggestions';

const MOST = 20;

export interface SuggestedPick<User> {
  /** The suggestions that the users were chosen from. */
  readonly pool: readonly User[];
  /** Goes up with every new pool. */
  readonly round: number;
  /** Whether the user's follows were known when the choice was made. */
  readonly knewFollows: boolean;
  readonly users: readonly User[];
}

/**
 * A new choice for each new answer of the backend. Follows alone change nothing, or cards would go while the user looks
 * at them; but those turn out to be followed who were before, which can become known late, give their places to others.
 */
export function pickSuggested<User extends { readonly userId: string }>(
  pool: readonly User[],
  before: SuggestedPick<User> | null,
  following: ReadonlySet<string>,
  knowsFollows: boolean,
): SuggestedPick<User> {
  const isSamePool = before?.pool === pool;
  if (isSamePool && (before.knewFollows || !knowsFollows)) return before;
  const isNew = ({ userId }: User) => !following.has(userId);
  const stay = isSamePool ? before.users.filter(isNew) : [];
  const others = pool.filter((user) => isNew(user) && !stay.includes(user));
  return {
    pool,
    round: (before?.round ?? 0) + (isSamePool ? 0 : 1),
    knewFollows: knowsFollows,
    users: [...stay, ...shuffledPick(others, MOST - stay.length)],
  };
}
