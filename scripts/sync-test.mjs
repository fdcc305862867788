// npm run sync-test -- --seed 7 --steps 400: two devices, one account, and everything that can go wrong between them.
import { fileURLToPath } from 'node:url';
import { findBrowser } from './browser.mjs';
import { fail, installPackages } from './packages.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
installPackages();
if (!findBrowser())
  fail('This needs a browser: install Chromium or Chrome, or name its program in CHROMIUM.');

const { runnerImport } = await import('vite');
await runnerImport('/e2e/sync/main.ts', { resolve: { tsconfigPaths: true } });
