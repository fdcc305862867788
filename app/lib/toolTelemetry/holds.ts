/*
 * Follows the centering tool's status facts from the start of a hold to its lock or to the point
 * where it is given up. `follow` keeps the open hold with the last problem seen in it, and `lock`
 * measures the time since the hold began. A lock fact may come before or after the `LOCKED`
 * status, and the hold's problem is counted once in either order. The tally is shared with the
 * owner, so `figures` picks its own names from it.
 */
import { REASONS } from '@platform/vision/centering';
import type { Fact } from './facts';
import { bucketIndex, LOCK_EDGES, Tally } from './histograms';

export const [HOLDING, LOCKED] = [1, 2];
const RESTARTS = ['', 'no_card', 'moved', 'design_changed'];

/** The times for which cards were held before the centering tool, and what kept it from measuring them. */
export class Holds {
  readonly #tally: Tally;
  #hold: { since: number; problem: number } | undefined;
  #lockedSince: number | undefined;
  #status: Fact<'cc_status'> | undefined;
  #cardSince: number | undefined;
  #cardMs = 0;
  readonly #timeToLock = [0, 0, 0, 0, 0];
  readonly #problems = new Tally();
  readonly #restarts = new Tally();

  constructor(tally: Tally) {
    this.#tally = tally;
  }

  /** Follows a hold while it lasts, ends or begins anew. */
  follow(fact: Fact<'cc_status'>, now: number): void {
    const { state, problem, restarted, heldS, card } = fact;
    const before = this.#status;
    this.#status = fact;
    if (card) this.#cardSince ??= now;
    else if (this.#cardSince !== undefined) {
      this.#cardMs += now - this.#cardSince;
      this.#cardSince = undefined;
    }
    const wasHolding = before?.state === HOLDING;
    // A status with -1 names no problem, so the last one noted in the hold is used.
    const reason = problem >= 0 || problem === -2 ? problem : (this.#hold?.problem ?? -1);
    if (state === HOLDING) {
      // Held seconds that fall, as from 2.5 to 0.1, mean a new hold although the state is the
      // same. The old one is closed with its own last problem, because the problem in this status
      // belongs to the new one.
      const isAnew = wasHolding && heldS < before.heldS;
      if (isAnew) {
        this.#abandon(this.#hold?.problem ?? -1);
        if (restarted !== 0) this.#restart(restarted);
      }
      if (!wasHolding || isAnew) {
        this.#lockedSince = undefined;
        this.#hold = { since: now, problem: -1 };
        this.#tally.add('holds');
      }
      if (problem !== -1 && this.#hold) this.#hold.problem = problem;
    } else if (state === LOCKED) {
      if (!this.#hold) return;
      this.#countProblem(reason);
      // Kept for a lock fact that arrives after this status, when the hold itself is gone.
      this.#lockedSince = this.#hold.since;
      this.#hold = undefined;
    } else {
      this.#abandon(reason);
      if (wasHolding && restarted === 1) this.#restart(restarted);
      this.#lockedSince = undefined;
    }
  }

  lock({ kind, source }: Fact<'cc_lock'>, now: number): void {
    if (source === 'photo') return this.#tally.add('photo_captures');
    this.#tally.add(kind === 'clean' ? 'locks_clean' : 'locks_best_guess');
    const since = this.#hold?.since ?? this.#lockedSince;
    // A hold begun at 1000 and locked at 3500 took 2500 ms, which falls in slot 2, from 2000 up to
    // 3000.
    if (since !== undefined) this.#timeToLock[bucketIndex(now - since, LOCK_EDGES)]!++;
    if (this.#hold) this.#countProblem(this.#hold.problem);
    this.#hold = this.#lockedSince = undefined;
  }

  /**
   * Adds a sighting that is still open up to `end` without closing it, so a checkpoint can ask
   * while facts keep coming.
   */
  figures(end: number) {
    return {
      card_seen_ms: Math.round(this.#cardMs + (this.#cardSince === undefined ? 0 : end - this.#cardSince)),
      ...this.#tally.pick('holds holds_abandoned'),
      hold_restarts: this.#restarts.all(),
      ...this.#tally.pick('locks_clean locks_best_guess'),
      time_to_lock: [...this.#timeToLock],
      problems: this.#problems.all(),
    };
  }

  #abandon(problem: number): void {
    if (!this.#hold) return;
    this.#tally.add('holds_abandoned');
    this.#countProblem(problem);
    this.#hold = undefined;
  }

  #restart(code: number): void {
    this.#restarts.add(RESTARTS[code] ?? `restart_${code}`);
  }

  #countProblem(code: number): void {
    // Here -1 means no problem and -2 a missing side; codes from 0 up index `REASONS`.
    if (code < 0 && code !== -2) return;
    this.#problems.add(code === -2 ? 'missing_side' : (REASONS[code] ?? `reason_${code}`));
  }
}
