// Builds the pages and starts the server that the journeys run against.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import type { ProvidedContext } from 'vitest';
import type { TestProject } from 'vitest/node';
import { startServer } from '../server/start';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the pages stand, without a slash at the end. */
    address: string;
  }
}

export default async function setup(project: TestProject) {
  // Folders of its own, so that two runs at once don't take each other's things away.
  const folder = await mkdtemp(join(tmpdir(), 'varnelle-journeys-'));
  const pages = join(folder, 'pages');
  await build({ configFile: 'e2e/vite.config.ts', logLevel: 'warn', build: { outDir: pages } });
  const server = await startServer({ data: join(folder, 'data'), pages });
  const address: ProvidedContext['address'] = server.address;
  project.provide('address', address);
  return async () => {
    await server.close();
    await rm(folder, { recursive: true });
  };
}
