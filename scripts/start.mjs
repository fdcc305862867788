// npm start: from a fresh clone to the address to open.
import { spawnSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { readSettings, refuseArguments } from '../server/settings.js';
import { fail, installPackages } from './packages.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
// Checked first, so that a mistake is reported before minutes of work.
refuseArguments();
readSettings();
installPackages();

console.log('Building the app …');
// Builds in a separate process, so that the memory is free when the server starts.
const { status } = spawnSync(process.execPath, ['scripts/build.mjs'], { stdio: 'inherit' });
if (status !== 0) fail('The app could not be built.');

await import(new URL('../build/server/main.js', import.meta.url).href);
