// The server's process.
import { resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { readSettings } from './settings.js';
import { startServer } from './start.ts';

const settings = readSettings();
// Built, this file stands in build/server/. Paths in settings are the project's, wherever the process was started.
const project = fileURLToPath(new URL('../../', import.meta.url));

const server = await startServer({
  data: resolve(project, settings.DATA),
  pages: resolve(project, 'build/app'),
  port: Number(settings.PORT),
  host: settings.HOST,
});
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void server.close());
console.log(`${server.address}/`);
