import { isNetworkFailure, supabase } from '@app/lib/supabase';
import { recordErrorOnce } from '@app/utils/logs';
import { fieldsOf, INVALID, type Schema } from '@app/utils/validation';
import type { FunctionRegion } from '@supabase/supabase-js';
import { isFunctionErrorCode, type FunctionErrorCode } from './errorCodes';
import { SIGN_IN_METHODS, type SignInMethod } from './signInMethods';

export const FUNCTION_TIMEOUT_MS = 30_000;

export interface FunctionFailure {
  ok: false;
  code: FunctionErrorCode;
  /** The HTTP status, or 0 when no answer came. */
  status: number;
  /** Seconds to wait before another try, if the function named any. */
  retryAfter: number | null;
  /** How the existing account is signed in to; only with "account_exists". */
  methods?: SignInMethod[];
}

export type FunctionResult<Data = unknown> = { ok: true; data: Data } | FunctionFailure;

interface InvokeOptions {
  timeoutMs?: number;
  /** Such as "us-west-2". Such a call is sent there and nowhere else. */
  region?: string;
}

/** Calls a function of the backend. Never throws: what went wrong is in the result. */
export async function invokeFunction(
  name: string,
  body: unknown,
  { timeoutMs = FUNCTION_TIMEOUT_MS, region }: InvokeOptions = {},
): Promise<FunctionResult> {
  try {
    const client = await supabase();
    const { data, error } = await client.functions.invoke(name, {
      body: body as Record<string, unknown>,
      timeout: timeoutMs,
      ...(region && { region: region as FunctionRegion }),
    });
    if (!error) return { ok: true, data };
    const failure = await toFnError(error);
    if (failure.code === 'internal') recordErrorOnce(new Error(`fn ${name} internal (${failure.status})`));
    return failure;
  } catch {
    return NO_ANSWER;
  }
}

/** Like `invokeFunction`, and also validates the answer: one that the schema refuses is a failure, too. */
export async function queryFunction<Data>(
  name: string,
  schema: Schema<Data>,
  body: unknown,
  options?: InvokeOptions,
): Promise<FunctionResult<Data>> {
  const result = await invokeFunction(name, body, options);
  if (!result.ok) return result;
  const data = schema(result.data);
  if (data !== INVALID) return { ok: true, data };
  recordErrorOnce(new Error(`${name}: malformed answer`));
  return { ok: false, code: 'internal', status: 200, retryAfter: null };
}

const NO_ANSWER: FunctionFailure = { ok: false, code: 'network', status: 0, retryAfter: null };

/**
 * Converts the client's error. It is recognised by its name, since its class is part of the large library that loads
 * late.
 */
export async function toFnError(error: unknown): Promise<FunctionFailure> {
  const { name, context } = fieldsOf(error);
  if (name === 'FunctionsRelayError' || isNetworkFailure(error)) return NO_ANSWER;
  if (name !== 'FunctionsHttpError' || !(context instanceof Response))
    return { ...NO_ANSWER, code: 'internal' };

  const told: unknown = await context.json().catch(() => null);
  const { error: named, methods } = fieldsOf(told);
  const code = isFunctionErrorCode(named) && named !== 'network' ? named : 'internal';
  const seconds = Number(context.headers.get('retry-after'));
  return {
    ok: false,
    code,
    status: context.status,
    retryAfter: Number.isFinite(seconds) && seconds > 0 ? seconds : null,
    ...(code === 'account_exists' &&
      Array.isArray(methods) && { methods: SIGN_IN_METHODS.filter((method) => methods.includes(method)) }),
  };
}
