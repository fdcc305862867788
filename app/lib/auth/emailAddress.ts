/** What counts as an address on the sign-in screens, and which ones no mail can reach. */
import { PLACEHOLDER_EMAIL_DOMAIN } from '@app/config/product';

export const EMAIL_MAX = 254;

export const isEmailAddress = (text: string): boolean => /^\S+@\S+\.\S+$/.test(text);

/** Why no code can be mailed there, if so. */
export const emailCodeRefusalKey = (email: string): string | undefined =>
  email.trim().toLowerCase().endsWith(`@${PLACEHOLDER_EMAIL_DOMAIN}`)
    ? 'screens:settings.noEmailAddress'
    : undefined;
