// Finds the browsers that tests and benchmarks drive.
import { spawnSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const CHROMIUM = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/** The Chromium or Chrome that CHROMIUM names, else the first on the PATH. */
export const findBrowser = () => process.env.CHROMIUM || findProgram(CHROMIUM);

/** The oldest Firefox that the app has to work in, and the first that journeys can drive. */
const OLDEST_FIREFOX = 153;

/**
 * Firefox's long-term version, which FIREFOX names or which is on the PATH. Other installations may have a sandbox that
 * no test gets into.
 */
export function findFirefox() {
  const program = process.env.FIREFOX || findProgram(['firefox-esr']);
  if (!program) return undefined;
  const { stdout } = spawnSync(program, ['--version'], { encoding: 'utf8' });
  return Number(/\d+/.exec(stdout)?.[0]) >= OLDEST_FIREFOX ? program : undefined;
}

/** @param {string[]} names */
function findProgram(names) {
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of names) {
      const path = join(folder, name);
      try {
        accessSync(path, constants.X_OK);
        return path;
      } catch {
        // The program isn't in this folder, so the next one is tried.
      }
    }
  }
  return undefined;
}
