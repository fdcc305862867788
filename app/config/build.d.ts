/** Settings of the build. The table in server/settings.js tells what each is. */
interface ImportMetaEnv {
  readonly VARNELLE_BACKEND_URL: string;
  readonly VARNELLE_BACKEND_KEY: string;
  readonly VARNELLE_CARDS_URL: string;
  readonly VARNELLE_CARDS_KEY: string;
  readonly VARNELLE_CARDS_DELTA_URL: string;
}
