// How people outside the app reach its makers and its pages.

/** Links that open in the app begin with https:// and this. */
export const WEB_HOST = 'varnelle.example';
export const SUPPORT_EMAIL = `support@${WEB_HOST}`;
