/** Reads a mailed code as people type or paste it, in the digits of any keyboard. */
import { withLatinDigits } from '@app/utils/typedDigits';

export const OTP_MIN_LENGTH = 6;
export const OTP_MAX_LENGTH = 8;

export const isCompleteOtp = (code: string): boolean =>
  code.length >= OTP_MIN_LENGTH && code.length <= OTP_MAX_LENGTH;

/** The code of a pasted sentence, or all digits of one that is typed in groups. */
export function normalizeOtpDigits(text: string): string {
  const runs = withLatinDigits(text).split(/\D+/).filter(Boolean);
  const code = runs.length > 1 ? runs.find(isCompleteOtp) : undefined;
  return code ?? runs.join('').slice(0, OTP_MAX_LENGTH);
}
