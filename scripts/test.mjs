// npm test: types, lint, tests, and journeys through the running app in a real browser, from a fresh clone on.
import { spawn, spawnSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { findBrowser, findFirefox } from './browser.mjs';
import { fail, installPackages } from './packages.mjs';
import { findPostgres } from './postgres.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
installPackages();

/**
 * Installs a program if this is Debian and runs as root; otherwise does nothing. @param {string} name @param {string}
 * debianPackage
 */
function install(name, debianPackage) {
  if (process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).status !== 0) return;
  console.log(`Installing ${name} …`);
  for (const args of [['update'], ['install', '--yes', '--no-install-recommends', debianPackage]]) {
    spawnSync('apt-get', args, {
      stdio: 'ignore',
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
  }
}

if (!findBrowser()) install('Chromium', 'chromium');
if (!findBrowser())
  fail('The journeys need a browser: install Chromium or Chrome, or name its program in CHROMIUM.');

if (!findFirefox()) install('Firefox', 'firefox-esr');
if (!findFirefox())
  console.log("Skipping the journey in Firefox: its long-term version isn't here, or too old.");

if (!findPostgres()) install('PostgreSQL', 'postgresql');
if (!findPostgres())
  console.log(
    "Skipping the backend's tests on a PostgreSQL server: there is none of version 15 or newer here.",
  );

/** @param {string} name @param {string[]} args @returns {Promise<boolean>} */
const run = (name, ...args) =>
  new Promise((resolve) => {
    const tool = spawn(process.execPath, [`node_modules/${name}`, ...args], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    let said = '';
    tool.stdout.on('data', (data) => (said += data));
    tool.on('close', (code) => {
      if (code) console.log(said);
      resolve(code === 0);
    });
  });

console.log('Checking types, lint and format …');
const checks = await Promise.all([
  run('typescript/bin/tsc', '--noEmit'),
  run('typescript/bin/tsc', '--noEmit', '--project', 'tsconfig.worker.json'),
  run('eslint/bin/eslint.js', '.', '--max-warnings=0'),
  run('prettier/bin/prettier.cjs', '--check', '.'),
  run('dependency-cruiser/bin/dependency-cruise.mjs', 'app', '--config', '.dependency-cruiser.cjs'),
]);
if (checks.includes(false)) process.exit(1);

const { status } = spawnSync(
  process.execPath,
  ['node_modules/vitest/vitest.mjs', 'run', ...process.argv.slice(2)],
  {
    stdio: 'inherit',
  },
);
process.exit(status ?? 1);
