export const MIN_PASSWORD_LENGTH = 6;
/** The hash with which passwords are stored ignores everything beyond this. */
export const MAX_PASSWORD_BYTES = 72;

export const passwordByteLength = (text: string): number => new TextEncoder().encode(text).length;

export function validateNewPassword(text: string): 'too_short' | 'too_long' | undefined {
  if (text.length < MIN_PASSWORD_LENGTH) return 'too_short';
  return passwordByteLength(text) > MAX_PASSWORD_BYTES ? 'too_long' : undefined;
}
