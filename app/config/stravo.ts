// The address of the card-data service Stravo, and its public API key.
import { addressAtOrigin } from '@platform/origin';

export const STRAVO_SUPABASE_URL = addressAtOrigin(import.meta.env.VARNELLE_CARDS_URL);
export const STRAVO_ANON_KEY = import.meta.env.VARNELLE_CARDS_KEY;
export const STRAVO_MANIFEST_URL = `${STRAVO_SUPABASE_URL}/storage/v1/object/public/data-manifest/v1/manifest.json`;
/** The address of the updates, unless the manifest names another one. */
export const STRAVO_DELTA_BASE_URL = addressAtOrigin(import.meta.env.VARNELLE_CARDS_DELTA_URL);
