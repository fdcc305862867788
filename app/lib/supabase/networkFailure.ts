const UNANSWERED = new Set(['AbortError', 'TimeoutError', 'FunctionsFetchError']);

/**
 * Whether this is the error that browsers throw when a request couldn't be sent or its answer was cut off; each words it
 * differently.
 */
export const isUnsentRequest = (name: unknown, message: unknown): boolean =>
  name === 'TypeError' && /network|fetch|load failed|error in input stream/i.test(String(message));

/**
 * True when a request got no answer: no connection, cut off, or nothing heard for too long. False for every answer,
 * also for a refusal. Such failures are part of a phone's life, so nobody reports them.
 */
export function isNetworkFailure(error: unknown): boolean {
  if (!(error instanceof Object)) return false;
  const { name, message, kind, status } = error as Record<string, unknown>;
  if (name === 'UserDataError') return kind === 'network' || kind === 'timeout';
  // The authentication client uses the same name for answers of a broken gateway.
  if (name === 'AuthRetryableFetchError') return status === 0;
  if (UNANSWERED.has(String(name)) || isUnsentRequest(name, message)) return true;
  // The database client puts the error's name inside the message.
  const [, told, rest] = /^(\w+Error): (.*)/s.exec(String(message)) ?? [];
  return UNANSWERED.has(told!) || isUnsentRequest(told, rest);
}

/** Whether the authentication client considers the error worth a retry: no answer, or one of a broken gateway. */
export const isRetryableAuthError = (error: unknown): boolean =>
  (error as { name?: unknown } | null | undefined)?.name === 'AuthRetryableFetchError';
