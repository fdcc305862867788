// Exchanges a session of the app's older generation, which is still stored on the device, for a new one.
import type { BackendFunction } from './index.ts';

const exchangeFirebaseSession: BackendFunction = async ({ older, body }) => ({
  session: await older.signIn(await older.byToken(String(body.firebaseIdToken))),
});

export default exchangeFirebaseSession;
