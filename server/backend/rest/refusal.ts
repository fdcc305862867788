// Errors of requests for tables and procedures, in the hosted service's form.
import type { Caller } from '../caller.ts';

export class Refusal extends Error {
  override name = 'Refusal';
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details: string | null = null,
    readonly hint: string | null = null,
  ) {
    super(message);
  }
}

/** An error that Postgres itself reports. */
interface PostgresError extends Error {
  code: string;
  detail?: string;
  hint?: string;
}

const isPostgresError = (error: unknown): error is PostgresError =>
  error instanceof Error && 'severity' in error && 'code' in error && typeof error.code === 'string';

/** The refusal behind an error, or nothing when the error is a fault of the server. */
export function refusalOf(error: unknown, caller: Caller): Refusal | undefined {
  if (error instanceof Refusal) return error;
  if (!isPostgresError(error)) return undefined;
  const { code, message, detail = null, hint = null } = error;
  return new Refusal(statusOf(code, caller), code, message, detail, hint);
}

function statusOf(code: string, caller: Caller): number {
  // 401 tells an anonymous caller that signing in may help.
  if (code === '42501') return caller.role === 'anon' ? 401 : 403;
  if (code === '23503' || code === '23505') return 409;
  // 54001 is nesting that is too deep, which is the request's fault. All other exceeded limits are the server's.
  if (code === 'P0001' || code === '54001') return 400;
  // A procedure can raise an error with a status of its own.
  if (/^PT[45]\d\d$/.test(code)) return Number(code.slice(2));
  return /^(08|25|2D|3[89B]|40|5[3-8]|P0|XX)/.test(code) ? 500 : 400;
}
