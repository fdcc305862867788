// One of a collector's two devices. Its page may crash or be closed at any moment, and a new one continues.
import type { Browser, BrowserContext, Page, Request } from 'playwright-core';
import { PASSWORD } from '../support/account';
import { PHONE } from '../support/browser';
import type { FinishedCommand } from './verdict';

/** Longer than the app waits for a silent server. */
const PATIENCE = 31_000;

export const WAYS = ['crash', 'reload', 'another address', 'another tab', 'close'] as const;
type Way = (typeof WAYS)[number];

export class Device {
  readonly history: FinishedCommand[] = [];
  readonly errors: string[] = [];
  page!: Page;
  /** Requests whose answers have stalled. */
  readonly #stalled = new Set<Request>();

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
    this.#stalled.clear();
    this.page.on('response', (answer) => {
      if (answer.headers()['x-fault'] === 'stall') this.#stalled.add(answer.request());
    });
    this.page.on('requestfailed', (request) => this.#stalled.delete(request));
    this.page.on('requestfinished', (request) => this.#stalled.delete(request));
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
    await this.page.evaluate(async () => void (await collector()).finishEarlierPages());
  }

  async act(seed: number, count: number): Promise<void> {
    const names = await this.#outcomeOf(
      this.page.evaluate(async ([seed, count]) => (await collector()).act(seed, count), [
        seed,
        count,
      ] as const),
    );
    this.tell(names.join(', '));
  }

  /** Waits until the backend has answered every change. */
  async settle(): Promise<void> {
    await this.#patiently(() => this.page.evaluate(async () => (await collector()).isSettled()));
    await this.#readLog();
  }

  async #readLog(): Promise<void> {
    const log = await this.page.evaluate(async () => (await collector()).takeFinishedCommands());
    this.history.push(...log.map((logged) => ({ ...logged, device: this.name, end: logged.end! })));
    this.tell(`settled ${log.flatMap(({ notices }) => notices).join(', ')}`);
  }

  /** Ends the page while its changes are being sent, and opens the app again. */
  async leave(way: Way): Promise<void> {
    this.tell(way);
    const former = this.page;
    if (way === 'crash') await this.#crash();
    else if (way === 'reload') await former.reload();
    else if (way === 'another address') await former.goto('about:blank');
    // The new page takes over from one that still runs.
    if (way !== 'another tab') await former.close();
    await this.open();
    if (way === 'another tab') await former.close();
  }

  async #crash(): Promise<void> {
    const session = await this.context.newCDPSession(this.page);
    const dead = this.page.waitForEvent('crash');
    session.send('Page.crash').catch(() => {});
    await dead;
  }

  async sync(): Promise<void> {
    await this.#outcomeOf(this.page.evaluate(async () => (await collector()).sync()));
  }

  /**
   * Syncs, and waits until no answer is stalled. After that the clock isn't fast-forwarded, which would time out
   * others.
   */
  async calmDown(): Promise<void> {
    await this.sync();
    await this.#patiently(async () => this.#stalled.size === 0);
  }

  async #outcomeOf<Result>(work: Promise<Result>): Promise<Result> {
    let isDone = false;
    void work.catch(() => {}).then(() => (isDone = true));
    await this.#patiently(async () => isDone);
    return work;
  }

  /** Waits. Only while an answer is stalled, the page's clock is fast-forwarded to the app's timeout. */
  async #patiently(isDone: () => Promise<boolean>): Promise<void> {
    for (let waited = 0; !(await isDone()); waited += 50) {
      if (waited > 120_000) throw new Error(`Device ${this.name} never comes to an end`);
      if (waited % 500 === 250 && this.#stalled.size > 0) await this.page.clock.fastForward(PATIENCE);
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }
}
