// Turns the sign-in that the app's older generation left on a device into one of this generation.
import { answerRefusals } from '../older/answers.ts';

export default answerRefusals(
  async ({ older, body }) => ({
    session: await older.signIn(await older.byToken(String(body.firebaseIdToken))),
  }),
  { forAnyone: true },
);
