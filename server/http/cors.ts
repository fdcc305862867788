/**
 * Allows requests from pages of any origin (CORS), so that an app can use the services of another server, as it can
 * with the hosted ones. That is safe, since the services identify callers by keys and tokens, never by cookies.
 */
export async function allowAnyOrigin(request: Request, answer: () => Promise<Response>): Promise<Response> {
  const asks = request.method === 'OPTIONS' && request.headers.has('access-control-request-method');
  const { body, status, headers: own } = asks ? new Response(null, { status: 204 }) : await answer();
  const headers = new Headers(own);
  headers.set('access-control-allow-origin', '*');
  headers.set('access-control-expose-headers', '*');
  if (asks) {
    headers.set('access-control-allow-methods', 'GET, HEAD, POST, PUT, PATCH, DELETE');
    headers.set('access-control-allow-headers', request.headers.get('access-control-request-headers') ?? '');
    headers.set('access-control-max-age', '3600');
  }
  return new Response(body, { status, headers });
}
