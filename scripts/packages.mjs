// Installs the packages of the lock file if any are missing. It runs before any package is installed, so it can't use
// one.
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  fail(`Varnelle needs Node 20.19 or newer; this is ${process.versions.node}.`);
}

/** @param {string} sentence @returns {never} */
export function fail(sentence) {
  console.error(sentence);
  process.exit(1);
}

/** @param {string} path @returns {Record<string, { version: string, optional?: boolean }>} */
function packagesIn(path) {
  try {
    return JSON.parse(readFileSync(path, 'utf8')).packages;
  } catch {
    return {};
  }
}

export function installPackages() {
  const present = packagesIn('node_modules/.package-lock.json');
  const missing = Object.entries(packagesIn('package-lock.json')).some(
    // Optional ones are for other machines.
    ([path, { version, optional }]) => path && !optional && present[path]?.version !== version,
  );
  if (!missing) return;
  console.log('Installing packages …');
  // Uses the npm that runs this script, if any. Build tools are needed even if the environment asks for a production
  // install.
  const npm = process.env.npm_execpath;
  const args = ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'];
  const { status } = npm
    ? spawnSync(process.execPath, [npm, ...args], { stdio: ['ignore', 'ignore', 'inherit'] })
    : spawnSync('npm', args, { stdio: ['ignore', 'ignore', 'inherit'], shell: process.platform === 'win32' });
  if (status !== 0) fail('The packages could not be installed: is there a network?');
}
