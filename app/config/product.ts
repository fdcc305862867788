// The app's public address, store and support.
import { addressAtOrigin } from '@platform/origin';

/** Links that open in the app begin with this. */
export const SITE = addressAtOrigin(import.meta.env.VARNELLE_WEB_URL ?? '');
/** The same address without its protocol, as people write it. */
export const WEB_HOST = SITE.replace(/^https?:\/\//, '');
/** The store that phones get the app from. */
export const STORE_HOST = 'play.google.com';
export const SUPPORT_EMAIL = import.meta.env.VARNELLE_SUPPORT_EMAIL;
/** Accounts of the app's older generation that had no address got one here, which nobody reads. */
export const PLACEHOLDER_EMAIL_DOMAIN = 'accounts.varnelle.example';
