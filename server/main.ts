// The entry point of the server's process.
import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { CannotStart, readSettings, refuseArguments } from './settings.js';
import { startServer } from './start.ts';

// The built file is in build/server/. Relative paths in settings start from the project's folder, wherever the process
// was started.
const project = fileURLToPath(new URL('../../', import.meta.url));
refuseArguments();
const settings = readSettings();

const read = (setting: 'VARNELLE_CERTIFICATE' | 'VARNELLE_CERTIFICATE_KEY') =>
  readFile(resolve(project, settings[setting])).catch((error: Error) => {
    throw new CannotStart(`The file that ${setting} names can't be read: ${error.message}.`);
  });

async function start() {
  const server = await startServer({
    data: resolve(project, settings.DATA),
    pages: resolve(project, 'build/app'),
    port: Number(settings.PORT),
    deskPort: Number(settings.DESK_PORT),
    host: settings.HOST,
    certificate: settings.VARNELLE_CERTIFICATE
      ? { cert: await read('VARNELLE_CERTIFICATE'), key: await read('VARNELLE_CERTIFICATE_KEY') }
      : undefined,
    databaseUrl: settings.DATABASE_URL,
    mail: settings.SMTP_URL ? { url: settings.SMTP_URL, from: settings.MAIL_FROM } : undefined,
    today: settings.VARNELLE_TODAY,
    supportEmail: settings.VARNELLE_SUPPORT_EMAIL,
    backendKey: settings.VARNELLE_BACKEND_KEY,
    cardsKey: settings.VARNELLE_CARDS_KEY,
    say: console.log,
  });
  // Before this line a signal ends the process at once. That is safe, since the next start replaces incomplete folders.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void server.close());
  // An error that one service failed to catch must not end the others.
  process.on('uncaughtException', (error) => console.error(error));
  console.log(`${server.address}/`);
}

start().catch((error: unknown) => {
  console.error(error instanceof CannotStart ? error.message : error);
  process.exit(1);
});
