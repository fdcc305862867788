// Part of the app's build: writes the service worker that knows every file of that build.
import { createHash } from 'node:crypto';
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { transformWithOxc, type Plugin } from 'vite';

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
      for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
        if (!entry.isFile()) continue;
        const path = join(entry.parentPath, entry.name);
        const hash = createHash('sha256').update(await readFile(path));
        files[path.slice(folder.length).replaceAll('\\', '/')] = `sha256-${hash.digest('base64')}`;
      }
      const build = createHash('sha256').update(JSON.stringify(files)).digest('hex').slice(0, 12);
      const { code } = await transformWithOxc(await readFile(source, 'utf8'), source);
      const lists = `const BUILD = ${JSON.stringify(build)};\nconst FILES = ${JSON.stringify(files)};\n`;
      await writeFile(join(folder, 'service-worker.js'), lists + code);
    },
  };
}
