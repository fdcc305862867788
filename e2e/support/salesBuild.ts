// Builds the app with purchase prices and sales, which are switched off by default.
import { dirname, resolve } from 'node:path';
import { build } from 'vite';

/** Adds the build to the pages of the running server. Returns its path there. */
export async function buildWithSales(program: string): Promise<string> {
  const path = '/with-sales';
  await build({
    configFile: 'e2e/vite.config.ts',
    logLevel: 'error',
    base: `${path}/`,
    define: { 'import.meta.env.VARNELLE_SALES': '"on"' },
    build: { outDir: resolve(dirname(program), `../app${path}`) },
  });
  return path;
}
