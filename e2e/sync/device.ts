// One of a collector's two devices, which may be killed at any moment and goes on where it was.
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { PASSWORD } from '../account';
import { PHONE } from '../browser';
import type { Claim } from '../page/collector';

/** What a device did from one quiet moment to the next. */
export interface Work {
  device: string;
  start: number;
  end: number;
  claims: Claim[];
  /** The user was told of something that didn't work: any of it may have been taken back. */
  isExcused: boolean;
}

/** These don't take anything back. */
const HARMLESS = ['toasts:collection.nothingChanged'];

/** Without a network the app says so once in a while, and not for each change. */
const OFFLINE = 'toasts:general.offlineNotSaved';
const QUIET_AFTER_OFFLINE = 4000;

/** Longer than the app waits for a silent server. */
const PATIENCE = 31_000;

export class Device {
  readonly history: Work[] = [];
  readonly errors: string[] = [];
  page!: Page;
  #current: Work | undefined;
  #offlineAt = -Infinity;

  private constructor(
    readonly name: string,
    readonly address: string,
    readonly email: string,
    readonly context: BrowserContext,
    readonly tell: (line: string) => void,
  ) {}

  static async start(
    name: string,
    browser: Browser,
    address: string,
    email: string,
    tell: (line: string) => void,
  ): Promise<Device> {
    const context = await browser.newContext(PHONE);
    await context.clock.install();
    const device = new Device(name, address, email, context, (line) => tell(`${name}: ${line}`));
    await device.open();
    return device;
  }

  async open(): Promise<void> {
    this.page = await this.context.newPage();
    this.page.on('pageerror', (error) => this.errors.push(String(error.stack)));
    await this.page.goto(`${this.address}/e2e/page/`);
    await this.page.evaluate(
      async ([email, password]) => {
        const { makeCards, signIn } = await collector();
        await makeCards();
        await signIn(email, password);
      },
      [this.email, PASSWORD] as const,
    );
    await this.#patiently(() => this.page.evaluate(async () => (await collector()).isReady()));
  }

  async act(seed: number, count: number): Promise<void> {
    const work = (this.#current ??= this.#begin());
    const acting = this.page.evaluate(async ([seed, count]) => (await collector()).act(seed, count), [
      seed,
      count,
    ] as const);
    let done = false;
    void acting.catch(() => {}).then(() => (done = true));
    await this.#patiently(async () => done);
    const claims = await acting;
    work.claims.push(...claims);
    this.tell([...new Set(claims.map(({ command }) => command))].join(', ') || 'nothing');
  }

  #begin(): Work {
    const work = { device: this.name, start: Date.now(), end: Infinity, claims: [], isExcused: false };
    this.history.push(work);
    return work;
  }

  /** Waits until the backend has answered everything. */
  async settle(): Promise<void> {
    await this.#patiently(() => this.page.evaluate(async () => (await collector()).isSettled()));
    const work = this.#current;
    this.#current = undefined;
    if (work) await this.#close(work);
  }

  async #close(work: Work): Promise<void> {
    const { claims, notices } = await this.page.evaluate(async (claims) => {
      const { numbered, takeNotices } = await collector();
      return { claims: numbered(claims), notices: takeNotices() };
    }, work.claims);
    work.claims = claims;
    work.end = Date.now();
    const wasOffline = work.start - this.#offlineAt < QUIET_AFTER_OFFLINE;
    work.isExcused = wasOffline || notices.some((notice) => !HARMLESS.includes(notice));
    if (notices.includes(OFFLINE)) this.#offlineAt = work.end;
    this.tell(`settled ${notices.join(', ')}`);
  }

  /** The page dies at once, and the app is opened anew. */
  async kill(): Promise<void> {
    this.tell('killed');
    const session = await this.context.newCDPSession(this.page);
    const dead = this.page.waitForEvent('crash');
    session.send('Page.crash').catch(() => {});
    await dead;
    await this.page.close();
    await this.open();
    const work = this.#current;
    this.#current = undefined;
    if (work) await this.#close(work);
  }

  async sync(): Promise<void> {
    let done = false;
    void this.page.evaluate(async () => (await collector()).sync()).then(() => (done = true));
    await this.#patiently(async () => done);
  }

  /** Lets time fly when nothing comes. */
  async #patiently(isDone: () => Promise<boolean>): Promise<void> {
    for (let waited = 0; !(await isDone()); waited += 50) {
      if (waited > 60_000) throw new Error(`Device ${this.name} never comes to an end`);
      if (waited % 2000 === 1950) await this.page.clock.fastForward(PATIENCE);
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }
}
