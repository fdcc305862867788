// Brings the lists of the caller's older account over, a few with each call.
import { Refused } from '../older/index.ts';
import { answerRefusals } from '../older/answers.ts';

export default answerRefusals(async ({ user, database, body: { wishlistName, untitledListName } }) => {
  const names = [wishlistName, untitledListName];
  if (!names.every((name) => typeof name === 'string' && name.trim())) throw new Refused('bad_request', 400);
  const { rows } = await database.transaction((transaction) =>
    transaction.query<{ answer: object }>('select private.import_older_account($1, $2, $3) as answer', [
      user!.claims.sub,
      ...names,
    ]),
  );
  return rows[0]!.answer;
});
