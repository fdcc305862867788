// Turns the sign-in that the app's older generation left on a device into one of this generation.
import type { BackendFunction } from './index.ts';

const exchangeFirebaseSession: BackendFunction = async ({ older, body }) => ({
  session: await older.signIn(await older.byToken(String(body.firebaseIdToken))),
});

export default exchangeFirebaseSession;
