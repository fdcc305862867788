// Builds the app and its server and runs them. The server is a process of its own, since it computes for a while at its
// start, which would slow down tests and measurements.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { cp, mkdir, mkdtemp, rename, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { createInterface } from 'node:readline';
import { build } from 'vite';
import type { DataManifest } from '../../formats/cardData';

export interface Product {
  /** The address of the app, without a slash at the end. */
  address: string;
  /** The path of the server's built script, for starting further servers. */
  program: string;
  stop(): Promise<void>;
}

export async function startProduct(): Promise<Product> {
  // The folder has the project's layout and lies inside the project, so that the server finds its pages and packages.
  // Each run has its own, so that several can run at once.
  await mkdir('build', { recursive: true });
  const folder = resolve(await mkdtemp('build/product-'));
  const built = (name: string) =>
    ({ logLevel: 'warn', build: { outDir: join(folder, 'build', name) } }) as const;
  // Test runners set another value, with which libraries are built with slow checks for developers.
  process.env.NODE_ENV = 'production';
  await build({ configFile: 'vite.config.ts', ...built('app') });
  await build({ configFile: 'e2e/vite.config.ts', ...built('app') });
  await build({ configFile: 'server/vite.config.ts', ...built('server') });

  const program = join(folder, 'build/server/main.js');
  const data = join(folder, 'data');
  await takeCards(data);
  const started = Date.now();
  const server = await startServer(program, data);
  const files = await finishedFiles(server.address);
  if (files.some(({ builtAt }) => Date.parse(builtAt) >= started)) await keepCards(folder);
  return {
    address: server.address,
    program,
    async stop() {
      await server.stop();
      await rm(folder, { recursive: true });
    },
  };
}

/** Starts another server from the built script, with its own data. */
export async function startOwnServer(
  program: string,
  settings: Record<string, string> = {},
): Promise<Omit<Product, 'program'>> {
  const data = await mkdtemp(join(tmpdir(), 'varnelle-'));
  await takeCards(data);
  const { address, stop } = await startServer(program, data, settings);
  return { address, stop: () => stop().then(() => rm(data, { recursive: true, force: true })) };
}

async function startServer(program: string, data: string, settings: Record<string, string> = {}) {
  const server = spawn(process.execPath, [program], {
    env: { PATH: process.env.PATH, PORT: '0', DATA: data, ...settings },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = once(server, 'exit');
  let address = '';
  for await (const line of createInterface(server.stdout)) {
    address = line.replace(/\/$/, '');
    if (address.startsWith('http')) break;
  }
  // The server has printed the reason.
  if (!address.startsWith('http')) throw new Error('The server did not start');
  return {
    address,
    async stop() {
      server.kill();
      await ended;
    },
  };
}

/**
 * Waits until all files are built. The server does that in the background, which would slow down what runs meanwhile.
 */
async function finishedFiles(address: string) {
  const answer = await fetch(`${address}/stravo/storage/v1/object/public/data-manifest/v1/manifest.json`);
  const files = ((await answer.json()) as DataManifest).categories.flatMap(({ files }) => files);
  // A request for an unfinished file is answered when it is complete.
  for (const { publicUrl } of files) await (await fetch(publicUrl)).body?.cancel();
  return files;
}

/**
 * Caches the built catalogue files for later runs, since building them takes long. The server replaces outdated ones.
 */
const KEPT = resolve('build/cards');
const CARDS = ['version', 'catalog'];

async function takeCards(data: string) {
  if (!existsSync(KEPT)) return;
  for (const name of CARDS) await cp(join(KEPT, name), join(data, name), { recursive: true });
}

async function keepCards(folder: string) {
  const copy = join(folder, 'cards');
  for (const name of CARDS) await cp(join(folder, 'data', name), join(copy, name), { recursive: true });
  await rm(KEPT, { recursive: true, force: true });
  // Atomic. If another run was faster, its copy stays.
  await rename(copy, KEPT).catch(() => {});
}
