// npm run dev: starts the app and its server, and reloads both when their code changes.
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

/** The paths that the server answers, which are all but the app's pages. */
const SERVICES = '^/(stravo|auth|rest|storage|functions|push|desk|reports)(/|$)';

/** @type {import('node:child_process').ChildProcess | undefined} */
let server;
/** The server takes any free port, and after each change of its code a new one. @type {Record<string, import('vite').ProxyOptions>} */
const proxy = { [SERVICES]: { target: 'http://127.0.0.1', changeOrigin: false } };

async function startServer() {
  const former = server;
  // Only one server may use the data folder, so the former one must end first.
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
  // The proxy reads its target for each request, so it can be changed.
  Object.assign(/** @type {object} */ (proxy[SERVICES]), { target: address });
  if (pages) return;
  pages = await createServer({ server: { port: Number(PORT), host: HOST, proxy } });
  await pages.listen();
  pages.printUrls();
});

process.on('exit', () => server?.kill());
for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM'])) process.once(signal, () => process.exit());
