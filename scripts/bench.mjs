// npm run bench: a table of speeds, each against something measured in the same run.
import { fileURLToPath } from 'node:url';
import { findBrowser } from './browser.mjs';
import { fail, installPackages } from './packages.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
installPackages();
if (!findBrowser())
  fail('Measuring needs a browser: install Chromium or Chrome, or name its program in CHROMIUM.');

const { runnerImport } = await import('vite');
await runnerImport('/bench/main.ts', { resolve: { tsconfigPaths: true } });
