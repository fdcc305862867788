// Signs in with the password of an account of the app's older generation. None are kept here, so no password fits.
import type { BackendFunction } from './index.ts';

const legacyPasswordLogin: BackendFunction = async () =>
  Response.json({ error: 'invalid_credentials' }, { status: 401 });

export default legacyPasswordLogin;
