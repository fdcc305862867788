/** The client ids that sign-in tokens are issued for: the app requests them, and the backend accepts no others. */
export const GOOGLE_WEB_CLIENT_ID = 'varnelle-web';
export const APPLE_SERVICES_ID = 'varnelle-services';
/** The client id for accounts of the app's older generation. */
export const OLDER_GENERATION_ID = 'varnelle-older-generation';
