/*
 * Checks how typed or pasted text becomes a code: foreign digits, groups, too many digits and
 * whole sentences.
 */
import { expect, test } from 'vitest';
import { normalizeOtpDigits } from './digits';

test.each([
  ['12a', '12'],
  ['٠١٢۳۴５', '012345'],
  ['123456789', '12345678'],
  ['12-34-56', '123456'],
  ['123 456', '123456'],
  ['654321 is your code, not 12345678', '654321'],
  ['Within 10 minutes type 1234567.', '1234567'],
])('%s is the code %s', (text, code) => expect(normalizeOtpDigits(text)).toBe(code));
