// npm run recognise -- <folder of photographs>: how many cards on them the scanner names right.
import { resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { fail, installPackages } from './packages.mjs';

const [, , folder] = process.argv;
if (!folder)
  fail('Which folder? npm run recognise -- <folder with truth.json, ref-hashes.json and pictures>');
process.argv[2] = resolve(folder);
process.chdir(fileURLToPath(new URL('..', import.meta.url)));
installPackages();

const { runnerImport } = await import('vite');
await runnerImport('/bench/recognise/main.ts', { resolve: { tsconfigPaths: true } });
