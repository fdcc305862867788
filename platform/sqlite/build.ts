// Part of the app's build: the page and its worker both run the SQLite library, and load it from one file.
import { resolve } from 'node:path';
import { build, type Plugin } from 'vite';
import engine from '@sqlite.org/sqlite-wasm/package.json' with { type: 'json' };

/** Browsers keep what lies there for good, so another version needs another name. */
const FILE = `assets/sqlite3-${engine.version}.js`;

/** Belongs to the plugins of the page and to those of its workers. */
export function sharedEngine(): Plugin {
  let folder = '';
  return {
    name: 'shared-engine',
    apply: 'build',
    enforce: 'pre',
    configResolved(config) {
      folder = resolve(config.root, config.build.outDir);
    },
    resolveId: (source) => (source === engine.name ? { id: `/${FILE}`, external: 'absolute' } : null),
    // Before the service worker lists the files of the build.
    async writeBundle() {
      await build({
        configFile: false,
        publicDir: false,
        logLevel: 'warn',
        build: {
          outDir: folder,
          emptyOutDir: false,
          target: 'es2023',
          rolldownOptions: {
            input: resolve(import.meta.dirname, 'library.ts'),
            preserveEntrySignatures: 'strict',
            output: { entryFileNames: FILE },
          },
        },
      });
    },
  };
}
