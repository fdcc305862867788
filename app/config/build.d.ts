interface ImportMetaEnv {
  // The table in server/settings.js tells what these are.
  readonly VARNELLE_SALES?: 'on';
  readonly VARNELLE_WEB_URL: string;
  readonly VARNELLE_SUPPORT_EMAIL: string;
  readonly VARNELLE_BACKEND_URL: string;
  readonly VARNELLE_BACKEND_KEY: string;
  readonly VARNELLE_CARDS_URL: string;
  readonly VARNELLE_CARDS_KEY: string;
  readonly VARNELLE_CARDS_DELTA_URL: string;
}

/**
 * A second copy of the glyphs, for those wanted later: a module lies in one file of the build, and not all of them are
 * wanted at the start.
 */
declare module '@mdi/js/mdi.js?later' {
  export * from '@mdi/js';
}
