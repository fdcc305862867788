/** Checks e-mail addresses on the sign-in screens, and tells which ones no mail can reach. */
import { PLACEHOLDER_EMAIL_DOMAIN } from '@app/config/product';

export const EMAIL_MAX = 254;

export const isEmailAddress = (text: string): boolean => /^\S+@\S+\.\S+$/.test(text);

const isPlaceholder = (email: string): boolean =>
  email.trim().toLowerCase().endsWith(`@${PLACEHOLDER_EMAIL_DOMAIN}`);

/** The key of the text that says why no code can be mailed to the address, if none can. */
export const emailCodeRefusalKey = (email: string): string | undefined =>
  isPlaceholder(email) ? 'screens:settings.noEmailAddress' : undefined;

/** Empty for an address that its own user has never seen. */
export const displayEmail = (email = ''): string => (isPlaceholder(email) ? '' : email);

/** Where the user can be written to; empty for an address that only passes mails on from some senders. */
export const contactPrefillEmail = (email = ''): string =>
  email.includes('privaterelay') ? '' : displayEmail(email);
