// The same app with purchase prices and sales, which the product's own build lacks.
import { dirname, resolve } from 'node:path';
import { build } from 'vite';

/** Puts it beside the pages of the server with that program. Returns the path that leads to it. */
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
