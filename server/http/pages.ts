// Serves the built files of the app from a folder.
import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { failure } from './handler.ts';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.m4a': 'audio/mp4',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

const PIECE = 64 << 10;

const PACKED_ALREADY = /^(audio|image\/(?!svg)|font\/woff)/;

// The content security policy of a page. Scripts must come from this server. Data and pictures may come from anywhere,
// since the card-data service names the hosts of its files itself. Workers have no policy, since they follow the
// headers of their own files.
const policyFor = (page: string) =>
  [
    "default-src 'self'",
    ["script-src 'self' 'wasm-unsafe-eval'", ...scriptsIn(page)].join(' '),
    "style-src 'self' 'unsafe-inline'",
    'connect-src * data: blob:',
    'img-src * data: blob:',
    "media-src 'self' data: blob:",
    "worker-src 'self' blob:",
    "object-src 'none'",
    "base-uri 'none'",
    "frame-ancestors 'self'",
  ].join('; ');

const scriptsIn = (page: string) =>
  Array.from(page.matchAll(/<script>(.*?)<\/script>/gs), ([, script]) => {
    const hash = createHash('sha256').update(script!).digest('base64');
    return `'sha256-${hash}'`;
  });

type Packing = 'br' | 'gzip';

interface Page {
  stamp: string;
  type: string;
  tag: string;
  /** The content security policy; only pages have one. */
  policy?: string;
  plain: Buffer;
  packed: Partial<Record<Packing, Promise<Buffer>>>;
}

/** Answers GET and HEAD requests with files of the folder. The app's own routes get its first page. */
export function servePages(folder: string) {
  const pages = new Map<string, Page>();

  async function find(path: string): Promise<Page | undefined> {
    try {
      const { mtimeMs, size } = await stat(path);
      const stamp = `${mtimeMs} ${size}`;
      let page = pages.get(path);
      if (page?.stamp !== stamp) {
        const plain = await readFile(path);
        const type = TYPES[extname(path)] ?? 'application/octet-stream';
        page = {
          stamp,
          type,
          policy: type.startsWith('text/html') ? policyFor(plain.toString()) : undefined,
          tag: createHash('sha256').update(plain).digest('base64url').slice(0, 22),
          plain,
          packed: {},
        };
        pages.set(path, page);
      }
      return page;
    } catch (error) {
      if (!isMissing(error)) throw error;
      pages.delete(path);
      return undefined;
    }
  }

  return async function answer(request: Request): Promise<Response> {
    if (request.method !== 'GET' && request.method !== 'HEAD') {
      return failure(405, 'Pages can only be read.', { allow: 'GET, HEAD' });
    }
    const path = pathIn(new URL(request.url).pathname);
    if (path === undefined) return failure(404, 'There is no such page.');
    const page =
      (await find(join(folder, path))) ??
      (await find(join(folder, path, 'index.html'))) ??
      (isAppPath(path, request) ? await find(join(folder, 'index.html')) : undefined);
    if (!page) return failure(404, 'There is no such page.');
    return deliver(page, path.startsWith('/assets/'), request);
  };
}

/** The path within the folder; undefined if it could lead out of the folder (path traversal). */
function pathIn(pathname: string): string | undefined {
  let path: string;
  try {
    path = decodeURIComponent(pathname);
  } catch {
    return undefined;
  }
  return /[\\\0]|(^|\/)\.\.?(\/|$)/.test(path) ? undefined : path;
}

/**
 * Whether a path such as /card/1 is a route of the app. A missing picture or script must get a 404 instead of a page.
 */
const isAppPath = (path: string, request: Request) =>
  !path.startsWith('/assets/') &&
  (!(extname(path) in TYPES) || request.headers.get('accept')?.includes('text/html') === true);

async function deliver(page: Page, hashed: boolean, request: Request): Promise<Response> {
  const headers = new Headers({
    'content-type': page.type,
    // The names of files in assets/ contain a hash of their content, so browsers can cache them for ever. All other
    // files may change with the next build.
    'cache-control': hashed ? 'public, max-age=31536000, immutable' : 'no-cache',
    etag: `W/"${page.tag}"`,
    vary: 'accept-encoding',
    'x-content-type-options': 'nosniff',
    'referrer-policy': 'same-origin',
  });
  if (page.policy) headers.set('content-security-policy', page.policy);
  if (request.headers.get('if-none-match')?.includes(page.tag)) {
    return new Response(null, { status: 304, headers });
  }
  const packing = PACKED_ALREADY.test(page.type) ? undefined : packingFor(request);
  const body = packing ? await (page.packed[packing] ??= pack(page, packing)) : page.plain;
  if (packing) headers.set('content-encoding', packing);
  headers.set('content-length', String(body.length));
  return new Response(inPieces(body), { headers });
}

/** Streams a file from the shared buffer, so that a slow client doesn't keep a copy in memory. */
function inPieces(bytes: Buffer): ReadableStream<Uint8Array> {
  let at = 0;
  return new ReadableStream(
    {
      pull(controller) {
        if (at < bytes.length) controller.enqueue(bytes.subarray(at, (at += PIECE)));
        if (at >= bytes.length) controller.close();
      },
    },
    { highWaterMark: 0 },
  );
}

/** The compression for a request. Browsers accept brotli only over HTTPS and from their own machine. */
function packingFor(request: Request): Packing | undefined {
  const accepted = request.headers.get('accept-encoding') ?? '';
  return (['br', 'gzip'] as const).find((packing) => new RegExp(`\\b${packing}\\b`).test(accepted));
}

/** The highest quality costs hardly any time for scripts, but seconds for WebAssembly. */
const brotliQuality = (type: string) => (type === 'application/wasm' ? 9 : constants.BROTLI_MAX_QUALITY);

const pack = ({ plain, type }: Page, packing: Packing): Promise<Buffer> =>
  packing === 'br'
    ? promisify(brotliCompress)(plain, { params: { [constants.BROTLI_PARAM_QUALITY]: brotliQuality(type) } })
    : promisify(gzip)(plain, { level: 9 });

const isMissing = (error: unknown) =>
  error instanceof Error &&
  'code' in error &&
  ['ENOENT', 'ENOTDIR', 'EISDIR', 'ENAMETOOLONG'].includes(String(error.code));
