// Part of the app's build: writes the service worker that knows every file of that build.
import { createHash } from 'node:crypto';
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { transformWithOxc, type Plugin } from 'vite';

/**
 * What is larger is not fetched ahead: few need it in their first minutes, and many pay for what they download. It is
 * kept from the first time that the app loads it.
 */
const LARGEST_AHEAD = 4_000_000;

export function serviceWorker(): Plugin {
  let folder = '';
  return {
    name: 'service-worker',
    apply: 'build',
    configResolved(config) {
      folder = resolve(config.root, config.build.outDir);
    },
    // After the last file has been written, public ones included.
    async closeBundle(error) {
      if (error) return;
      const source = resolve(import.meta.dirname, 'service.worker.ts');
      const files: Record<string, string> = {};
      const large: string[] = [];
      for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
        if (!entry.isFile()) continue;
        const path = join(entry.parentPath, entry.name);
        const content = await readFile(path);
        const address = path.slice(folder.length).replaceAll('\\', '/');
        if (content.length > LARGEST_AHEAD) large.push(address);
        else files[address] = `sha256-${createHash('sha256').update(content).digest('base64')}`;
      }
      const build = createHash('sha256').update(JSON.stringify(files)).digest('hex').slice(0, 12);
      const { code } = await transformWithOxc(await readFile(source, 'utf8'), source);
      const lists = Object.entries({ BUILD: build, FILES: files, LARGE: large })
        .map(([name, value]) => `const ${name} = ${JSON.stringify(value)};\n`)
        .join('');
      await writeFile(join(folder, 'service-worker.js'), lists + code);
    },
  };
}
