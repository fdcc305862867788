// The browser that the journeys run in: a phone-sized window of the Chromium or Chrome that this machine has.
import { execFileSync } from 'node:child_process';
import { chromium, type BrowserContext, type BrowserContextOptions } from 'playwright-core';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

// Without these the browser's own services keep calling hosts that a closed network refuses.
const QUIET = [
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
];

export const PHONE: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
};

export function browserPath(): string {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const name of NAMES) {
    try {
      return execFileSync('sh', ['-c', `command -v ${name}`], { encoding: 'utf8' }).trim();
    } catch {
      // Not this one.
    }
  }
  throw new Error('No Chromium or Chrome found: install one, or name its path in CHROMIUM.');
}

export const launch = () => chromium.launch({ executablePath: browserPath(), args: QUIET });

/** A browser whose profile outlives it, to see what a killed or restarted phone still has. */
export const launchWithProfile = (
  folder: string,
  options: BrowserContextOptions = {},
): Promise<BrowserContext> =>
  chromium.launchPersistentContext(folder, {
    executablePath: browserPath(),
    args: QUIET,
    ...PHONE,
    ...options,
  });
