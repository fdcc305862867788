// What is answered until the services have started, which takes a while at the first start.
import { failure, type Handler } from './handler.ts';

/** The app's splash screen, which looks every two seconds whether the app is there. */
const PAGE = `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, viewport-fit=cover" />
  <meta name="color-scheme" content="light dark" />
  <meta http-equiv="refresh" content="2" />
  <title>Varnelle</title>
  <style>
    body {
      display: grid;
      place-content: center;
      height: 100vh;
      margin: 0;
      background: light-dark(#fafafa, #303030);
    }
    img {
      border-radius: 24px;
    }
  </style>
  <img src="/icon.svg" alt="Varnelle" width="96" height="96" />
</html>
`;

/** @param pages answers for the app's files */
export const whileStarting =
  (pages: (request: Request) => Promise<Response>): Handler =>
  async (request) => {
    if (new URL(request.url).pathname === '/icon.svg') return pages(request);
    const later = { 'retry-after': '1', 'cache-control': 'no-store' };
    if (!request.headers.get('accept')?.includes('text/html'))
      return failure(503, 'The server is still starting.', later);
    const headers = { ...later, 'content-type': 'text/html; charset=utf-8' };
    return new Response(PAGE, { status: 503, headers });
  };
