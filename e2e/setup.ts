// Builds the pages and the server, and lets them run as a process of their own: making the catalogue takes a whole
// core for a while, and the tests shouldn't wait for it.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { createInterface } from 'node:readline';
import { build } from 'vite';
import type { ProvidedContext } from 'vitest';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the pages stand, without a slash at the end. */
    address: string;
  }
}

export default async function setup(project: TestProject) {
  // Laid out as the project is, and inside it, so that the server finds its pages and packages. A folder for each run:
  // two at once don't take each other's things away.
  await mkdir('build', { recursive: true });
  const folder = resolve(await mkdtemp('build/journeys-'));
  const built = (name: string) =>
    ({ logLevel: 'warn', build: { outDir: join(folder, 'build', name) } }) as const;
  await Promise.all([
    build({ configFile: 'e2e/vite.config.ts', ...built('app') }),
    build({ configFile: 'server/vite.config.ts', ...built('server') }),
  ]);

  const server = spawn(process.execPath, [join(folder, 'build/server/main.js')], {
    env: { PATH: process.env.PATH, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = once(server, 'exit');
  for await (const line of createInterface(server.stdout)) {
    if (!line.startsWith('http')) continue;
    const address: ProvidedContext['address'] = line.replace(/\/$/, '');
    project.provide('address', address);
    break;
  }
  return async () => {
    server.kill();
    await ended;
    await rm(folder, { recursive: true });
  };
}
