import { execFileSync } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, BrowserContext, BrowserContextOptions, CDPSession, Page } from 'playwright-core';
import { launchWithProfile, PHONE } from '../e2e/support/browser';

/** One line of the table. Both figures come from the same run, so that the ratio means the same on every machine. */
export interface Row {
  name: string;
  /** What the time or size is compared with, such as "an empty page" or "250 KB". */
  against: string;
  unit: string;
  /** The largest ratio that is still good. */
  good: number;
  measure(bench: Bench): Promise<{ measured: number; against: number }>;
}

export interface Bench {
  /** Where the built app stands, without a slash at the end. */
  address: string;
  /** The server's built program, for those who start one themselves. */
  program: string;
  browser: Browser;
}

/** The longest row takes two minutes on a quiet machine. */
const LIMIT_MINUTES = 6;

/** Rejects when the work takes longer than any row should (timeout). The work itself isn't stopped by this. */
export function withinLimit<Result>(work: Promise<Result>): Promise<Result> {
  let timer: NodeJS.Timeout;
  const limit = new Promise<never>((_, reject) => {
    const error = new Error(`It took longer than ${LIMIT_MINUTES} minutes`);
    timer = setTimeout(reject, LIMIT_MINUTES * 60_000, error);
  });
  return Promise.race([work, limit]).finally(() => clearTimeout(timer));
}

/** Caches a measurement that several rows use. If it fails, all of them report the reason. */
export function measuredOnce<Result>(measure: (bench: Bench) => Promise<Result>) {
  let result: Promise<Result> | undefined;
  return (bench: Bench) => (result ??= withinLimit(measure(bench)));
}

/** A phone is slower than a desktop computer: the page runs at this part of the machine's speed. Workers do not. */
const PHONE_SPEED = 1 / 4;

/**
 * Converts a time to a phone's speed, for work that page and worker share. It is measured at the machine's full speed,
 * since only the page could be slowed down.
 */
export const atPhoneSpeed = (time: number): number => time / PHONE_SPEED;

/** A fresh phone-sized page at a phone's speed. */
export async function phonePage(
  { browser }: Bench,
  options: BrowserContextOptions = {},
): Promise<{ page: Page; session: CDPSession }> {
  const context = await browser.newContext({ ...PHONE, serviceWorkers: 'block', ...options });
  const page = await context.newPage();
  return { page, session: await slowDown(page) };
}

/** From here on the page runs at a phone's speed. */
export async function slowDown(page: Page): Promise<CDPSession> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 / PHONE_SPEED });
  return session;
}

interface Driven {
  _connection: { toImpl(page: Page): { delegate: { _mainFrameSession: { _client: CDPSession } } } };
}

/**
 * The driver has the browser record every download. Each picture that the page lets go of is then copied in the middle
 * of a garbage collection, which stops the page for up to half a second; no user's browser does that. The driver has no
 * switch for it, so this reaches into its own line to the page. Waiting for requests no longer works afterwards.
 */
export async function stopRecordingDownloads(page: Page): Promise<void> {
  const { delegate } = (page as unknown as Driven)._connection.toImpl(page);
  await delegate._mainFrameSession._client.send('Network.disable');
}

/**
 * Opens a page that stores its files on the disk, since those of a private window are in another process and far
 * slower.
 */
export async function withPageOnDisk<Result>(
  { address }: Bench,
  measure: (page: Page) => Promise<Result>,
  options?: BrowserContextOptions,
): Promise<Result> {
  const folder = await mkdtemp(join(tmpdir(), 'varnelle-bench-'));
  const browser = await launchWithProfile(folder, options);
  try {
    const page = await browser.newPage();
    await page.goto(`${address}/e2e/page/`);
    return await measure(page);
  } finally {
    await browser.close();
    await rm(folder, { recursive: true });
  }
}

/** The memory of the largest page process, in MB: its scripts, their workers and the databases' caches. */
export async function memoryOf(browser: BrowserContext): Promise<number> {
  const session = await browser.browser()!.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  await session.detach();
  const pages = processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => String(id));
  const sizes = execFileSync('ps', ['-o', 'rss=', '-p', pages.join()], { encoding: 'utf8' });
  return Math.max(...sizes.trim().split('\n').map(Number)) / 1024;
}

export const median = (values: number[]): number => {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)]!;
};
