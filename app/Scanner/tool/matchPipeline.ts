/**
 * Batches of matches on their way into the list. Their cards are loaded side by side, but each batch is judged and added
 * only after the ones that arrived before it.
 */
import type { MatchGroup } from '@app/lib/scanList';

export type MatchBatch = readonly MatchGroup[];

interface MatchRun {
  /** Brings the cards into memory. */
  ensure(cardIds: readonly string[]): Promise<void>;
  /** False once the cards are no longer wanted, as after a change of the scan mode. */
  isCurrent(): boolean;
  onAccept(batch: MatchBatch): void;
  onStale(batch: MatchBatch): void;
  onError(error: unknown): void;
}

export function createMatchPipeline() {
  let turn: Promise<void> = Promise.resolve();

  /** Resolves once the batch was judged, whatever came of it. */
  return function run(batch: MatchBatch, { ensure, isCurrent, onAccept, onStale, onError }: MatchRun) {
    const ids = [...new Set(batch.flat().map(({ id }) => id))];
    const before = turn;
    const loading = ensure(ids);
    // A failure is handled below, in the batch's turn. Until then it mustn't count as an unhandled rejection.
    loading.catch(() => {});
    turn = before
      .then(() => loading)
      .then(() => (isCurrent() ? onAccept : onStale)(batch))
      .catch(onError);
    return turn;
  };
}
