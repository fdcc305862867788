/**
 * Checks a request's publishable key, without which both hosted services answer only what is public. Returns the
 * refusal, or null when the key is right.
 */
export function checkKey({ headers }: Request, key: string): Response | null {
  const given = headers.get('apikey');
  if (given === key) return null;
  return given === null
    ? Response.json(
        {
          message: 'No API key found in request',
          hint: 'No `apikey` request header or url param was found.',
        },
        { status: 401 },
      )
    : Response.json({ message: 'Invalid API key' }, { status: 401 });
}
