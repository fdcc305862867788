import type { RestoreOp } from '@app/lib/userData/writes';
import type { FailureTexts } from '../pipeline/failures';
import type { WriteContext } from '../pipeline/context';

/** One way in which the user's data changes on the backend. `Sent` is plain data, so that it can be stored and sent later. */
export interface ChangeKind<Sent, Answer> extends FailureTexts {
  send(sent: Sent, ctx: WriteContext): Promise<Answer>;
  /** Stores what the backend has added. Synchronous, so that no reader sees half of it. */
  confirmed?(answer: Answer, sent: Sent): void;
  /** Further steps of a rollback, beside restoring the units that the change names. */
  revert?(sent: Sent): RestoreOp[];
  /** Runs last, whatever came of the change. */
  ended?(ctx: WriteContext, sent: Sent, failure?: unknown): void;
  /** The temporary id of the list or watchlist that it creates; the answer brings the backend's. */
  creates?(sent: Sent): string;
  /**
   * Reduces the change to some of its copies or entries, named by their client ids. A change without this is sent whole
   * or not at all.
   */
  only?(sent: Sent, clientIds: ReadonlySet<string>): Sent;
  /** Client ids of copies whose change the backend recognises when it comes again, and that undo nothing even if late. */
  recognised?(sent: Sent): readonly string[];
  /** How many copies or entries the backend would remove along with the list or watchlist. */
  removes?(sent: Sent): Promise<number>;
}

/** Infers both types from the definition. */
export const changeKind = <Sent, Answer = unknown>(
  kind: ChangeKind<Sent, Answer>,
): ChangeKind<Sent, Answer> => kind;
