/** Whom the tokens of sign-in services are made out to: the app asks for them, and the backend takes no others. */
export const GOOGLE_WEB_CLIENT_ID = 'varnelle-web';
export const APPLE_SERVICES_ID = 'varnelle-services';
/** The accounts of the app's older generation. */
export const OLDER_GENERATION_ID = 'varnelle-older-generation';
