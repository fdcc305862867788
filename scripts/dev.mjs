// npm run dev: the app with its server, both following every change of the code.
import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import { readSettings, refuseArguments } from '../server/settings.js';
import { installPackages } from './packages.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
refuseArguments();
const { PORT, HOST } = readSettings();
installPackages();

const { build, createServer } = await import('vite');

/** Everything that isn't a page of the app. */
const SERVICES = '^/(stravo|auth|rest|storage|functions|push|desk|reports)(/|$)';

/** @type {import('node:child_process').ChildProcess | undefined} */
let server;
/** The server takes any free port, and after each change of its code a new one. @type {Record<string, import('vite').ProxyOptions>} */
const proxy = { [SERVICES]: { target: 'http://127.0.0.1', changeOrigin: false } };

async function startServer() {
  const former = server;
  // The data folder is one server's at a time.
  if (former && former.exitCode === null) {
    former.kill();
    await new Promise((resolve) => former.once('exit', resolve));
  }
  const started = spawn(process.execPath, ['build/server/main.js'], {
    env: { ...process.env, PORT: '0', HOST: '127.0.0.1' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  server = started;
  for await (const line of createInterface(started.stdout)) {
    if (line.startsWith('http')) return line.replace(/\/$/, '');
    console.log(line);
  }
  return undefined;
}

const watcher = /** @type {import('rolldown').RolldownWatcher} */ (
  await build({ configFile: 'server/vite.config.ts', logLevel: 'warn', build: { watch: {} } })
);

/** @type {import('vite').ViteDevServer | undefined} */
let pages;
watcher.on('event', async (event) => {
  if (event.code === 'ERROR') console.error(event.error.message);
  if (event.code !== 'END') return;
  const address = await startServer();
  if (!address) return;
  // The proxy reads its target anew for each request.
  Object.assign(/** @type {object} */ (proxy[SERVICES]), { target: address });
  if (pages) return;
  pages = await createServer({ server: { port: Number(PORT), host: HOST, proxy } });
  await pages.listen();
  pages.printUrls();
});

process.on('exit', () => server?.kill());
for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM'])) process.once(signal, () => process.exit());
