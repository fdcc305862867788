// How people outside the app reach its makers and its pages.

/** Links that open in the app begin with https:// and this. */
export const WEB_HOST = 'varnelle.example';
/** The store that phones get the app from. */
export const STORE_HOST = 'play.google.com';
export const SUPPORT_EMAIL = `support@${WEB_HOST}`;
/** Accounts of the app's older generation that had no address got one here, which nobody reads. */
export const PLACEHOLDER_EMAIL_DOMAIN = `accounts.${WEB_HOST}`;
