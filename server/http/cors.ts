/**
 * Lets a page from any other address use a service, as the hosted ones do, so that an app can be pointed at the
 * services of another server. They go by keys and tokens, never by cookies, so any header may come and be read.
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
