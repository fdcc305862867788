// Serves the built pages while the journeys run.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, preview } from 'vite';
import type { ProvidedContext } from 'vitest';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the pages stand, without a slash at the end. */
    address: string;
  }
}

export default async function setup(project: TestProject) {
  const configFile = 'e2e/vite.config.ts';
  // A folder of its own, so that two runs at once don't take each other's pages away.
  const outDir = await mkdtemp(join(tmpdir(), 'varnelle-pages-'));
  await build({ configFile, logLevel: 'warn', build: { outDir } });
  const server = await preview({
    configFile,
    logLevel: 'warn',
    build: { outDir },
    preview: { port: 0, host: '127.0.0.1' },
  });
  const address: ProvidedContext['address'] = server.resolvedUrls!.local[0]!.replace(/\/$/, '');
  project.provide('address', address);
  return async () => {
    await server.close();
    await rm(outDir, { recursive: true });
  };
}
