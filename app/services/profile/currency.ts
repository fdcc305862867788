import type { PostgrestError } from '@supabase/supabase-js';
import { isSupportedCurrency } from '@app/lib/currency';
import { supabase } from '@app/lib/supabase';

export class UnsupportedCurrencyError extends Error {
  override name = 'UnsupportedCurrencyError';
}

export class CurrencyWriteError extends Error {
  override name = 'CurrencyWriteError';
  readonly code: string;
  readonly details: string;
  readonly hint: string;

  constructor(
    readonly reason: 'response' | 'noRow',
    /** The HTTP status, or 0 when no answer came. */
    readonly status: number,
    {
      message,
      code = '',
      details = '',
      hint = '',
    }: Pick<PostgrestError, 'message'> & Partial<PostgrestError>,
  ) {
    super(message);
    this.code = code;
    this.details = details;
    this.hint = hint;
  }
}

/** Saves the currency in which the account sees prices. */
export async function updateUserCurrency(userId: string, code: string): Promise<void> {
  if (!isSupportedCurrency(code)) throw new UnsupportedCurrencyError(code);
  const client = await supabase();
  const { data, error, status } = await client
    .from('users')
    .update({ currency: code })
    .eq('id', userId)
    .select('id');
  if (error) throw new CurrencyWriteError('response', status, error);
  // Without a session that holds, the backend finds no row and calls that a success.
  if (!data?.length)
    throw new CurrencyWriteError('noRow', 0, {
      message: 'users.currency: no row updated (no valid user token)',
    });
}
