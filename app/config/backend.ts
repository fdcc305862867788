// The address of the app's own backend, and its public API key.
import { addressAtOrigin } from '@platform/origin';

export const SUPABASE_URL = addressAtOrigin(import.meta.env.VARNELLE_BACKEND_URL);
export const SUPABASE_KEY = import.meta.env.VARNELLE_BACKEND_KEY;
