// The whole of Varnelle, built and running as a process of its own: making the catalogue takes a core for a while, and
// whoever tests or measures shouldn't share it.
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
  /** Where the pages stand, without a slash at the end. */
  address: string;
  /** The server's built program, for those who start one themselves. */
  program: string;
  stop(): Promise<void>;
}

export async function startProduct(): Promise<Product> {
  // Laid out as the project is, and inside it, so that the server finds its pages and packages. A folder for each run:
  // two at once don't take each other's things away.
  await mkdir('build', { recursive: true });
  const folder = resolve(await mkdtemp('build/product-'));
  const built = (name: string) =>
    ({ logLevel: 'warn', build: { outDir: join(folder, 'build', name) } }) as const;
  // Test runners set it to something else, and libraries would bring their slow insides for developers.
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

/** One more server on the built program, with data of its own. */
export async function startOwnServer(
  program: string,
  settings: Record<string, string> = {},
): Promise<Omit<Product, 'program'>> {
  const data = await mkdtemp(join(tmpdir(), 'varnelle-'));
  await takeCards(data);
  const { address, stop } = await startServer(program, data, settings);
  return { address, stop: () => stop().then(() => rm(data, { recursive: true })) };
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
  // It has said why on the way out.
  if (!address.startsWith('http')) throw new Error('The server did not start');
  return {
    address,
    async stop() {
      server.kill();
      await ended;
    },
  };
}

/** Prices and picture hashes are made after the server has begun to answer, and would slow down whatever runs beside. */
async function finishedFiles(address: string) {
  const answer = await fetch(`${address}/stravo/storage/v1/object/public/data-manifest/v1/manifest.json`);
  const files = ((await answer.json()) as DataManifest).categories.flatMap(({ files }) => files);
  // One that is still being made answers when it is whole.
  for (const { publicUrl } of files) await (await fetch(publicUrl)).body?.cancel();
  return files;
}

/** Making the cards takes a core for a while, so one run keeps them for the next. The server knows outdated ones. */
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
  // Whole or not at all, and the first of several runs wins.
  await rename(copy, KEPT).catch(() => {});
}
