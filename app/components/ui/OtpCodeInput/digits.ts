/** What people type and paste as a mailed code, in the digits of any keyboard. */
export const OTP_MIN_LENGTH = 6;
export const OTP_MAX_LENGTH = 8;

/** The zeros of the plain, the two Arabic and the full-width digits. */
const ZEROS = [0x30, 0x660, 0x6f0, 0xff10];

function digitOf(character: string): string | undefined {
  const code = character.codePointAt(0)!;
  const zero = ZEROS.find((zero) => code >= zero && code <= zero + 9);
  return zero === undefined ? undefined : String(code - zero);
}

export const isCompleteOtp = (code: string): boolean =>
  code.length >= OTP_MIN_LENGTH && code.length <= OTP_MAX_LENGTH;

/** The code of a pasted sentence, or all digits of one that is typed in groups. */
export function normalizeOtpDigits(text: string): string {
  const runs = Array.from(text, (character) => digitOf(character) ?? ' ')
    .join('')
    .split(' ')
    .filter(Boolean);
  const code = runs.length > 1 ? runs.find(isCompleteOtp) : undefined;
  return code ?? runs.join('').slice(0, OTP_MAX_LENGTH);
}
