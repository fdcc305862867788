// Where the card-data service Stravo is, and the key that it wants.
import { addressAtOrigin } from '@platform/origin';

export const STRAVO_SUPABASE_URL = addressAtOrigin(import.meta.env.VARNELLE_CARDS_URL);
export const STRAVO_ANON_KEY = import.meta.env.VARNELLE_CARDS_KEY;
export const STRAVO_MANIFEST_URL = `${STRAVO_SUPABASE_URL}/storage/v1/object/public/data-manifest/v1/manifest.json`;
/** The manifest can name another one. */
export const STRAVO_DELTA_BASE_URL = addressAtOrigin(import.meta.env.VARNELLE_CARDS_DELTA_URL);
