// Part of the app's build: writes the service worker that knows every file of that build.
import { createHash } from 'node:crypto';
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { transformWithOxc, type Plugin } from 'vite';

/**
 * In bytes. Larger files, such as a library that only the scanner needs, are stored when they are first wanted: many
 * users pay for what they download.
 */
const LARGEST_AHEAD = 4_000_000;

/** The texts of one language, which only its readers want. English is part of the first script. */
const TEXTS = /\/locales\/([\w-]+)\/(\w+)\.json$/;
const TEXTS_NAME = 'texts';

export function serviceWorker(): Plugin {
  let folder = '';
  return {
    name: 'service-worker',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            chunkFileNames({ facadeModuleId }) {
              const [, language, namespace] = TEXTS.exec(facadeModuleId ?? '') ?? [];
              return `assets/${language ? `${TEXTS_NAME}-${language}-${namespace}` : '[name]'}-[hash].js`;
            },
          },
        },
      },
    }),
    configResolved(config) {
      folder = resolve(config.root, config.build.outDir);
    },
    // Runs after the last file has been written, public ones included.
    async closeBundle(error) {
      if (error) return;
      const source = resolve(import.meta.dirname, 'service.worker.ts');
      const core: Record<string, string> = {};
      const whenWanted: string[] = [];
      for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
        if (!entry.isFile()) continue;
        const path = join(entry.parentPath, entry.name);
        const content = await readFile(path);
        const address = path.slice(folder.length).replaceAll('\\', '/');
        if (content.length > LARGEST_AHEAD || entry.name.startsWith(`${TEXTS_NAME}-`))
          whenWanted.push(address);
        else core[address] = `sha256-${createHash('sha256').update(content).digest('base64')}`;
      }
      const build = createHash('sha256')
        .update(JSON.stringify([core, whenWanted]))
        .digest('hex')
        .slice(0, 12);
      const { code } = await transformWithOxc(await readFile(source, 'utf8'), source);
      const lists = Object.entries({ BUILD: build, CORE: core, WHEN_WANTED: whenWanted })
        .map(([name, value]) => `const ${name} = ${JSON.stringify(value)};\n`)
        .join('');
      await writeFile(join(folder, 'service-worker.js'), lists + code);
    },
  };
}
