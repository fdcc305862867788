// The folder of everything that the server stores: claimed by one server at a time, and marked with its version.
import { mkdir, open, readdir, readFile, rename, rm } from 'node:fs/promises';
import { connect, createServer } from 'node:net';
import { join, relative } from 'node:path';
import { CannotStart } from './settings.js';

/** Goes up when an older server could no longer read the folder. */
const VERSION = 1;

/** Makes the folder if need be and keeps other servers out of it until it is released. */
export async function claimDataFolder(folder: string): Promise<() => Promise<void>> {
  try {
    await mkdir(folder, { recursive: true });
    await checkVersion(folder);
    const release = await lock(folder);
    await markVersion(folder);
    return release;
  } catch (error) {
    if (error instanceof CannotStart) throw error;
    throw new CannotStart(`The data folder ${folder} can't be used: ${(error as Error).message}.`);
  }
}

async function checkVersion(folder: string) {
  const version = Number(await readFile(join(folder, 'version'), 'utf8').catch(() => 0));
  if (version > VERSION) {
    throw new CannotStart(
      `The data folder ${folder} was made by a newer Varnelle: start that one, or name another folder in DATA.`,
    );
  }
  // A start that was cut short leaves no more than these.
  const strangers = (await readdir(folder)).some((name) => !['lock', 'version.new'].includes(name));
  if (!version && strangers) {
    throw new CannotStart(
      `The folder ${folder} holds other things than Varnelle's: name another one in DATA.`,
    );
  }
}

async function markVersion(folder: string) {
  const file = await open(join(folder, 'version.new'), 'w');
  await file.writeFile(`${VERSION}\n`);
  await file.sync();
  await file.close();
  await rename(join(folder, 'version.new'), join(folder, 'version'));
}

/**
 * The lock is a socket that this process listens on, since the system closes it however the process ends. A file
 * with a process number would outlive a power cut and then may name some other program.
 */
async function lock(folder: string): Promise<() => Promise<void>> {
  const absolute = join(folder, 'lock');
  const near = relative('', absolute);
  const path = near.length < absolute.length ? near : absolute;
  // The system cuts longer names of sockets off without a word.
  if (Buffer.byteLength(path) > 100) {
    throw new CannotStart(`The path of the data folder ${folder} is too long: name another one in DATA.`);
  }
  if (await isListening(path)) {
    throw new CannotStart(`The data folder ${folder} is in use by another Varnelle server.`);
  }
  await rm(path, { force: true });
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
