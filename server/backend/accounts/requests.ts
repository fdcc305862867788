// Requests under /auth/v1/, in the forms that the hosted service's public client speaks.
import type { Sender } from '../../http/sender.ts';
import { TokenRefused, bearerToken, type AccessTokens, type UserClaims } from '../caller.ts';
import type { Accounts } from './accounts.ts';
import type { CodeType } from './codes.ts';
import type { EmailChanges } from './emailChange.ts';
import { Refusal } from './refusal.ts';
import type { Session } from './sessions.ts';
import type { SocialSignIn } from './socialSignIn.ts';

/**
 * The types that `accounts.verify` takes. The type "email_change" is handled before this list is
 * consulted.
 */
const CODE_TYPES: readonly CodeType[] = ['signup', 'recovery'];
/** No address or password is anywhere near this long. Longer texts are refused before anything is done with them. */
const LONGEST = 500;
/**
 * ID tokens are far longer than an address or a password, so they get a limit of their own.
 */
const LONGEST_TOKEN = 4000;
const SCOPES = ['global', 'local', 'others'] as const;

interface Parts {
  accounts: Accounts;
  emailChanges: EmailChanges;
  socialSignIn: SocialSignIn;
  tokens: AccessTokens;
  key: string;
}

/**
 * Builds the table of actions once and returns the handler that picks from it by method and path.
 * Actions needn't build error answers: they throw a Refusal, and the handler turns it into a
 * response.
 */
export function answerAccounts({ accounts, emailChanges, socialSignIn, tokens, key }: Parts) {
  const claims = (request: Request): UserClaims => {
    const token = bearerToken(request, key);
    if (!token) throw new Refusal(401, 'no_authorization', 'This endpoint requires a valid Bearer token');
    try {
      return tokens.read(token);
    } catch (error) {
      // Only a refused token is the caller's doing. Other errors pass through unchanged and aren't
      // reported as a bad token.
      if (!(error instanceof TokenRefused)) throw error;
      throw new Refusal(403, 'bad_jwt', `invalid JWT: ${error.message}`);
    }
  };

  async function signInElsewhere(request: Request) {
    const texts = await readTexts(request, ['provider', 'id_token'], LONGEST_TOKEN);
    // Both fields are optional, so `readTexts` doesn't check them and they count as unknown here.
    // A nonce that isn't a text is treated like a missing one.
    const { nonce, link_identity }: Record<string, unknown> = texts;
    // Linking needs a signed-in caller. If the token is missing or refused, `claims` throws, and
    // the request doesn't turn into an ordinary sign-in to some other account.
    const caller = link_identity === true ? claims(request) : undefined;
    return socialSignIn.signIn(
      texts.provider,
      texts.id_token,
      typeof nonce === 'string' ? nonce : '',
      caller,
    );
  }

  const actions: Record<
    string,
    (request: Request, query: URLSearchParams, sender: Sender) => Promise<unknown>
  > = {
    'POST signup': async (request, _, sender) => {
      const { email, password } = await readTexts(request, ['email', 'password']);
      return accounts.signUp(email, password, sender, languagesOf(request));
    },
    'POST resend': async (request, _, sender) => {
      const { email, type } = await readTexts(request, ['email', 'type']);
      if (type !== 'signup') throw invalid('Resend needs the type "signup"');
      await accounts.sendCode(email, type, sender, languagesOf(request));
      return {};
    },
    'POST recover': async (request, _, sender) => {
      const { email } = await readTexts(request, ['email']);
      await accounts.sendCode(email, 'recovery', sender, languagesOf(request));
      return {};
    },
    'POST verify': async (request, _, sender) => {
      const { email, token, type } = await readTexts(request, ['email', 'token', 'type']);
      // This has to come before `oneOf`, which would refuse the type.
      if (type === 'email_change') return emailChanges.verify(email, token, sender);
      return accounts.verify(email, oneOf(CODE_TYPES, type, 'type'), token, sender);
    },
    'POST token': async (request, query, sender) => {
      const grant = oneOf(['password', 'refresh_token', 'id_token'], query.get('grant_type'), 'grant_type');
      if (grant === 'refresh_token') {
        return accounts.refresh((await readTexts(request, ['refresh_token'])).refresh_token);
      }
      if (grant === 'id_token') return signInElsewhere(request);
      const { email, password } = await readTexts(request, ['email', 'password']);
      return accounts.signIn(email, password, sender);
    },
    'GET user': (request) => accounts.user(claims(request)),
    'PUT user': async (request, _, sender) => {
      // A body can be read only once, so this looks at a copy and leaves the original to
      // `readTexts`. A body that isn't JSON counts as having no address here, and `readTexts` then
      // refuses it with "bad_json".
      const { email } =
        (await request
          .clone()
          .json()
          .catch(() => null)) ?? {};
      // The address goes first: a body with both an address and a password only requests the
      // change of address.
      if (typeof email === 'string')
        return emailChanges.request(claims(request), email, languagesOf(request));
      const { password } = await readTexts(request, ['password']);
      return accounts.changePassword(claims(request), password, sender);
    },
    'POST logout': (request, query) =>
      accounts.signOut(claims(request), oneOf(SCOPES, query.get('scope') ?? 'global', 'scope')),
  };

  return async (
    request: Request,
    path: string,
    query: URLSearchParams,
    sender: Sender,
  ): Promise<Response> => {
    // A request to sign up has the key "POST signup". The space keeps inherited property names
    // such as "constructor" from matching.
    const act = actions[`${request.method} ${path}`];
    if (!act) return Response.json({ message: 'Not found' }, { status: 404 });
    try {
      // The call itself has to be inside the `try`: "GET user" and "POST logout" aren't async
      // functions, so `claims` throws there before a promise exists.
      const answer = await act(request, query, sender);
      // Whichever action answers with a session, the sender's network is noted for its user. This
      // is awaited, so an error here takes the place of the session in the answer.
      if (isSession(answer)) await accounts.noteNetwork(answer, sender);
      // `Response.json` throws on undefined, so an action without a result gets an empty 204.
      // Actions that return `{}` answer 200 with a JSON body.
      return answer === undefined ? new Response(null, { status: 204 }) : Response.json(answer);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      const { status, code, message, details } = error;
      // Without this header the client ignores the error code.
      const headers = { 'x-supabase-api-version': '2024-01-01' };
      return Response.json({ code, message, ...details }, { status, headers });
    }
  };
}

const languagesOf = (request: Request) => request.headers.get('accept-language');

/**
 * Actions return unknown values, so a session is recognized by its access token. The `instanceof`
 * test comes first because `in` throws on undefined and on plain texts.
 */
const isSession = (answer: unknown): answer is Session =>
  answer instanceof Object && 'access_token' in answer;

const invalid = (message: string) => new Refusal(400, 'validation_failed', message);

/**
 * Reads the body, which can't be read again afterwards, and checks just the named fields. Other
 * fields stay in the result unchecked, although its type doesn't show them.
 */
async function readTexts<Name extends string>(
  request: Request,
  names: Name[],
  longest = LONGEST,
): Promise<Record<Name, string>> {
  const body: unknown = await request.json().catch(() => {
    throw new Refusal(400, 'bad_json', 'Could not parse request body as JSON');
  });
  // A body of `null` becomes an empty object. Numbers and texts have none of the named fields, so
  // they are refused as well.
  const texts = (body ?? {}) as Record<string, unknown>;
  // Postgres can't hold a text with a zero character.
  const missing = names.find((name) => typeof texts[name] !== 'string' || texts[name].includes('\0'));
  if (missing) throw invalid(`${missing} must be a text`);
  // The cast holds because the check above has refused whatever isn't a text. A text of exactly
  // `longest` characters still passes: with the default, 500 is accepted and 501 is not.
  const long = names.find((name) => (texts[name] as string).length > longest);
  if (long) throw invalid(`${long} is too long`);
  return texts as Record<Name, string>;
}

/**
 * Returns the entry of the list and not the given text, which gives the result its narrow type. A
 * missing query parameter arrives as null, matches nothing and is refused with 400.
 */
function oneOf<Value extends string>(values: readonly Value[], given: string | null, name: string): Value {
  const value = values.find((value) => value === given);
  if (!value) throw invalid(`${name} must be one of ${values.join(', ')}`);
  return value;
}
