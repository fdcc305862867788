/*
 * Turns a piece of work into a backend function: the caller's JSON body is passed on with the
 * call, and a thrown Refused becomes a JSON answer with its code, details and status.
 */
import type { BackendFunction, Call } from '../functions/index.ts';
import { Refused } from './index.ts';

/** A function that answers what the work does, and refuses as the work does. */
export function answerRefusals(
  work: (call: Call & { body: Record<string, unknown> }) => Promise<object>,
  { forAnyone = false } = {},
): BackendFunction {
  return async (call) => {
    try {
      if (!call.user && !forAnyone) throw new Refused('invalid_token', 401);
      // A body that is missing, malformed or null becomes {}, so the work must handle absent
      // fields.
      const body = ((await call.request.json().catch(() => null)) ?? {}) as Record<string, unknown>;
      return Response.json(await work({ ...call, body }));
    } catch (error) {
      if (!(error instanceof Refused)) throw error;
      return Response.json({ error: error.code, ...error.details }, { status: error.status });
    }
  };
}
