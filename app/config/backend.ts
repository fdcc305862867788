// Where the app's own backend is, and the key that it wants.
import { addressAtOrigin } from '@platform/origin';

export const SUPABASE_URL = addressAtOrigin(import.meta.env.VARNELLE_BACKEND_URL);
export const SUPABASE_KEY = import.meta.env.VARNELLE_BACKEND_KEY;
