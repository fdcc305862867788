// The folder of everything that the server stores: claimed by one server at a time, and marked with its version.
import { randomBytes } from 'node:crypto';
import { mkdir, readdir, readFile, rm } from 'node:fs/promises';
import { connect, createServer } from 'node:net';
import { join, relative } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { CannotStart } from './settings.js';
import { writeWhole } from './writeWhole.ts';

/** Goes up when an older server could no longer read the folder. */
const VERSION = 1;

/** Makes the folder if need be and keeps other servers out of it until it is released. */
export async function claimDataFolder(folder: string): Promise<() => Promise<void>> {
  try {
    await mkdir(folder, { recursive: true });
    await checkVersion(folder);
    const release = await lock(folder);
    await writeWhole(join(folder, 'version'), `${VERSION}\n`);
    return release;
  } catch (error) {
    if (error instanceof CannotStart) throw error;
    throw new CannotStart(`The data folder ${folder} can't be used: ${(error as Error).message}.`);
  }
}

async function checkVersion(folder: string) {
  // Read before the version, which another server that starts right now writes first.
  const names = await readdir(folder);
  const version = Number(await readFile(join(folder, 'version'), 'utf8').catch(() => 0));
  if (version > VERSION) {
    throw new CannotStart(
      `The data folder ${folder} was made by a newer Varnelle: start that one, or name another folder in DATA.`,
    );
  }
  // A start that was cut short leaves no more than these.
  const strangers = names.some((name) => !isLock(name) && name !== 'version.new');
  if (!version && strangers) {
    throw new CannotStart(
      `The folder ${folder} holds other things than Varnelle's: name another one in DATA.`,
    );
  }
}

const isLock = (name: string) => /^lock(-[0-9a-f]{6})?$/.test(name);

/**
 * The lock is a socket that this process listens on, since the system closes it however the process ends. A file
 * with a process number would outlive a power cut and then may name some other program.
 *
 * Each server listens under a name of its own before it looks for others. So of two that start at the same moment one
 * at least sees the other, and what a dead one left can be removed without hitting a living one.
 */
async function lock(folder: string): Promise<() => Promise<void>> {
  for (let triesLeft = 4; ; triesLeft--) {
    const name = `lock-${randomBytes(3).toString('hex')}`;
    const release = await listenAt(socketPath(folder, name));
    if (!(await hasOther(folder, name))) return release;
    await release();
    if (!triesLeft) throw new CannotStart(`The data folder ${folder} is in use by another Varnelle server.`);
    // Two that saw each other have both let go.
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
  // The system cuts longer names of sockets off without a word.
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
