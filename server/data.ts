// The data folder, which holds everything that the server stores. One server at a time may use it, and it is marked
// with the version of its format.
import { randomBytes } from 'node:crypto';
import { mkdir, readdir, readFile, rm } from 'node:fs/promises';
import { connect, createServer } from 'node:net';
import { join, relative } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { CannotStart } from './settings.js';
import { writeAtomically } from './writeAtomically.ts';

/** Raise this when an older server could no longer read the folder. */
const VERSION = 1;

/** Creates the folder if necessary, and locks it. Returns the function that releases the lock. */
export async function claimDataFolder(folder: string): Promise<() => Promise<void>> {
  try {
    await mkdir(folder, { recursive: true });
    await checkVersion(folder);
    const release = await lock(folder);
    await writeAtomically(join(folder, 'version'), `${VERSION}\n`);
    return release;
  } catch (error) {
    if (error instanceof CannotStart) throw error;
    throw new CannotStart(`The data folder ${folder} can't be used: ${(error as Error).message}.`);
  }
}

async function checkVersion(folder: string) {
  // Read before the version: a server that starts at the same moment writes the version first, so its files can't be
  // mistaken for somebody else's.
  const names = await readdir(folder);
  const version = Number(await readFile(join(folder, 'version'), 'utf8').catch(() => 0));
  if (version > VERSION) {
    throw new CannotStart(
      `The data folder ${folder} was made by a newer Varnelle: start that one, or name another folder in DATA.`,
    );
  }
  // An interrupted start leaves only these files, so the folder can still be used.
  const strangers = names.some((name) => !isLock(name) && name !== 'version.new');
  if (!version && strangers) {
    throw new CannotStart(
      `The folder ${folder} holds other things than Varnelle's: name another one in DATA.`,
    );
  }
}

const isLock = (name: string) => /^lock(-[0-9a-f]{6})?$/.test(name);

/**
 * The lock is a socket that this process listens on, since the system closes it however the process ends. A lock file
 * with a process id would survive a power cut and might then name another program.
 *
 * Each server listens under a name of its own before it looks for others. So of two servers that start at the same
 * moment at least one sees the other, and the lock of a dead server can be removed safely.
 */
async function lock(folder: string): Promise<() => Promise<void>> {
  for (let triesLeft = 4; ; triesLeft--) {
    const name = `lock-${randomBytes(3).toString('hex')}`;
    const release = await listenAt(socketPath(folder, name));
    if (!(await hasOther(folder, name))) return release;
    await release();
    if (!triesLeft) throw new CannotStart(`The data folder ${folder} is in use by another Varnelle server.`);
    // Two servers that saw each other have both released their locks. A random pause lets one of them go first.
    await wait(Math.random() * 200);
  }
}

async function hasOther(folder: string, own: string): Promise<boolean> {
  for (const name of (await readdir(folder)).filter((name) => isLock(name) && name !== own)) {
    if (await isListening(socketPath(folder, name))) return true;
    await rm(join(folder, name), { force: true });
  }
  return false;
}

function socketPath(folder: string, name: string): string {
  const absolute = join(folder, name);
  const near = relative('', absolute);
  const path = near.length < absolute.length ? near : absolute;
  // The system silently truncates longer socket names.
  if (Buffer.byteLength(path) > 100) {
    throw new CannotStart(`The path of the data folder ${folder} is too long: name another one in DATA.`);
  }
  return path;
}

async function listenAt(path: string): Promise<() => Promise<void>> {
  const server = createServer((socket) => socket.destroy());
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(path, resolve);
  });
  return () => new Promise((resolve) => server.close(() => resolve()));
}

const isListening = (path: string) =>
  new Promise<boolean>((resolve) => {
    const socket = connect(path);
    socket.once('connect', () => {
      socket.destroy();
      resolve(true);
    });
    socket.once('error', () => resolve(false));
  });
