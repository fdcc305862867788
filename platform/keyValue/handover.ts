/**
 * What a page that has lost its database leaves to the next one of the same tab. There may be secrets among it, so it is
 * gone as soon as the database has it.
 */
import type { Value } from './database';

const KEY = 'varnelle.keyValues';

/** A name with its value, or null when it was removed. */
type Change = [name: string, value: Value | null];

export const handOver = (changes: Change[]): void => sessionStorage.setItem(KEY, JSON.stringify(changes));

export function handedOver(): Change[] {
  try {
    return JSON.parse(sessionStorage.getItem(KEY) ?? '[]');
  } catch {
    // The browser gives no such storage.
    return [];
  }
}

/** For a tab that comes back too late: another one has gone on with the stored values since. */
export function forgetHandedOver(): void {
  try {
    sessionStorage.removeItem(KEY);
  } catch {
    // Nothing was ever handed over.
  }
}
