// Opens the installed Firefox. Its driver knows no fingers: journeys click, and press keys instead of filling fields.
import { cp, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import type { Page } from 'playwright-core';
import { onTestFinished } from 'vitest';
import { findFirefox } from '../../scripts/browser.mjs';
import { preparedForJourneys } from './browser';

/**
 * The driver begins with a command that Firefox 153 lacks, and gives up when it fails. So Firefox is driven by a
 * temporary copy without it. The copy can go once Firefox's long-term version knows
 * `emulation.setMediaFeaturesOverride`.
 */
const UNKNOWN = /await (this\.[\w.]+\.send\("emulation\.setMediaFeaturesOverride")/g;

/** A page on a new phone, which is closed when the test ends. */
export async function openFirefox(): Promise<Page> {
  const folder = await mkdtemp(join(tmpdir(), 'varnelle-firefox-'));
  // Processes of a browser that was just closed may still write into its home.
  onTestFinished(() => rm(folder, { recursive: true, maxRetries: 10 }));

  const require = createRequire(import.meta.url);
  const driver = join(folder, 'playwright-core');
  await cp(dirname(require.resolve('playwright-core/package.json')), driver, { recursive: true });
  const script = join(driver, 'lib/coreBundle.js');
  await writeFile(script, (await readFile(script, 'utf8')).replace(UNKNOWN, 'if (0) await $1'));

  const { firefox } = require(driver) as typeof import('playwright-core');
  const browser = await firefox.launch({
    channel: 'moz-firefox',
    executablePath: findFirefox(),
    // Firefox refuses to run as root in somebody else's home.
    env: { ...process.env, HOME: folder },
  });
  onTestFinished(() => browser.close());
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'en-US' });
  return preparedForJourneys(context).newPage();
}
