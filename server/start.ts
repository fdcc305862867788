// One process, one port, one data folder: the app's pages, the two services behind them, and the desk.
import { listen } from './http/listen.ts';
import { servePages } from './http/pages.ts';

export interface ServerOptions {
  /** Where everything that the server stores is kept. */
  data: string;
  /** The folder of the built pages. */
  pages: string;
  /** 0, the default, takes any free one. */
  port?: number;
  host?: string;
}

export interface RunningServer {
  /** Where the app's pages stand, without a slash at the end. */
  address: string;
  close(): Promise<void>;
}

const MEGABYTE = 1 << 20;

export async function startServer(options: ServerOptions): Promise<RunningServer> {
  const { port = 0, host = '127.0.0.1' } = options;
  const pages = servePages(options.pages);
  const listener = await listen({
    port,
    host,
    bodyLimit: (path) => (path.startsWith('/storage/v1/') ? 20 : 1) * MEGABYTE,
    handler: pages,
  });
  return {
    address: `http://${host}:${listener.port}`,
    close: () => listener.close(),
  };
}
