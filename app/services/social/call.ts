/** Calls the backend's procedures about people, and validates their answers before anything in them is used. */
import { supabase, type Given, type Procedure } from '@app/lib/supabase';
import { fallback, flag, INVALID, object, oneOf, type Schema } from '@app/utils/validation';
import { fail, malformed, toSocialError } from './errors';

/** Fails with what the backend says, or when its answer doesn't have the form that is expected. */
export async function call<Answer, Name extends Procedure>(
  procedure: Name,
  schema: Schema<Answer>,
  ...parameters: Given<Name>
): Promise<Answer> {
  const client = await supabase();
  const { data, error, status } = await client.rpc(procedure, ...parameters).then(null, (thrown) => {
    throw toSocialError(thrown);
  });
  if (error) fail(error, status);
  const answer = schema(data);
  if (answer === INVALID) throw malformed(procedure);
  return answer;
}

/** The answer for what the viewer can't see. The backend doesn't say why. */
export type Unavailable = 'unavailable';

const refusal = object({ status: oneOf('unavailable') });

export const orUnavailable =
  <Answer>(schema: Schema<Answer>): Schema<Answer | Unavailable> =>
  (answer) =>
    refusal(answer) === INVALID ? schema(answer) : 'unavailable';

export const isOn = fallback(flag, false);
export const isNotOff = fallback(flag, true);
