// npm start: from a fresh clone to the address to open.
import { spawnSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { readSettings, refuseArguments } from '../server/settings.js';
import { fail, installPackages } from './packages.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
// Before minutes of work, not after them.
refuseArguments();
readSettings();
installPackages();

console.log('Building the app …');
// In a process of its own: the server shouldn't carry the builder's memory.
const { status } = spawnSync(process.execPath, ['scripts/build.mjs'], { stdio: 'inherit' });
if (status !== 0) fail('The app could not be built.');

await import(new URL('../build/server/main.js', import.meta.url).href);
