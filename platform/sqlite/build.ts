// Part of the app's build: the page and its worker both run the SQLite library, and load it from one file.
import { createHash } from 'node:crypto';
import { resolve } from 'node:path';
import { build, version as builder, type Plugin } from 'vite';
import engine from '@sqlite.org/sqlite-wasm/package.json' with { type: 'json' };

/** The library is a row of parts that each add their share when it starts. */
const PART = /\n\t\tsqlite3ApiBootstrap\.initializers\.push\(.*?\n\t\t\}\);/gs;
/** Each of these texts occurs in one unused part only: storage that `engine.ts` turns off, virtual tables, a worker. */
const UNUSED = [
  'sqlite3.kvvfs = ',
  'vfs["opfs-vfs"]',
  'const installOpfsVfs = ',
  'const installOpfsWlVfs = ',
  'sqlite3.vtab = ',
  'sqlite3.initWorker1API = ',
];

/** Browsers cache the file for ever, so its name must change with everything that its content depends on. */
const HASH = createHash('sha256')
  .update([engine.version, builder, ...UNUSED].join())
  .digest('hex');
const FILE = `assets/sqlite3-${HASH.slice(0, 8)}.js`;

/** Removes the unused parts, a fifth of the script that every start loads. */
const withoutUnusedParts: Plugin = {
  name: 'unused-sqlite-parts',
  enforce: 'pre',
  transform(code, id) {
    if (!id.includes('/dist/sqlite3-bundler-friendly')) return null;
    const parts = code.match(PART) ?? [];
    const unused = UNUSED.map((mark) => parts.filter((part) => part.includes(mark)));
    if (unused.some((found) => found.length !== 1))
      throw new Error(
        'The SQLite library is put together in another way than it was: see platform/sqlite/build.ts.',
      );
    return unused.flat().reduce((rest, part) => rest.replace(part, ''), code);
  },
};

/** Has to be among the plugins of the page and among those of its workers. */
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
        plugins: [withoutUnusedParts],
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
