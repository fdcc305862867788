// Two devices of one collector make random changes at the same time, over an unreliable network and with pages that
// crash. In the end both must have the same data as the backend, and no change may have been lost without a notice.
import type { Browser } from 'playwright-core';
import { signUp } from '../support/account';
import { PHONE } from '../support/browser';
import { randomFrom, type Random } from '../support/random';
import { Device, WAYS } from './device';
import { differences, isExcused, lostChanges } from './verdict';

interface Trial {
  address: string;
  browser: Browser;
  seed: number;
  /** The number of commands, on both devices together. */
  steps: number;
  /** Called with a description of every step. */
  tell?: (line: string) => void;
}

const FAULTS = ['delay', 'refuse', 'forget', 'stall', '502', '503'];

/** Returns what went wrong; nothing if all is well. */
export async function trySync({ address, browser, seed, steps, tell = () => {} }: Trial): Promise<string[]> {
  const spoil = (fault: object) =>
    fetch(`${address}/desk/faults`, { method: 'POST', body: JSON.stringify(fault) });

  const email = await newAccount(browser, address);
  const devices = await Promise.all(
    ['A', 'B'].map((name) => Device.start(name, browser, address, email, tell)),
  );
  const random = randomFrom(seed);
  for (let done = 0; done < steps;) {
    const fault = random(2) === 0 && anyFault(random);
    if (fault) {
      tell(`server: ${fault.kind}`);
      await spoil(fault);
    }
    const turns = devices.map((device) => ({
      device,
      seed: random(1e9),
      count: 1 + random(6),
      then: random(20),
    }));
    done += turns.reduce((sum, { count }) => sum + count, 0);
    await Promise.all(
      turns.map(async ({ device, seed, count, then }) => {
        const way = WAYS[then];
        // Slows the server down, so that the page is closed while some changes are still unsent.
        if (way)
          await spoil({
            kind: then % 2 ? 'stall' : 'delay',
            path: '/rest/v1/*',
            times: '2',
            milliseconds: '2000',
          });
        await device.act(seed, count);
        if (way) await device.leave(way);
        else if (then < 11) await device.settle();
        else if (then === 11) await device.sync();
      }),
    );
  }

  await spoil({ clear: true });
  for (const device of devices) await device.settle();
  for (const device of devices) await device.calmDown();
  for (const device of devices) await device.sync();
  const history = devices.flatMap(({ history }) => history);
  tell(
    `${history.filter((logged) => !isExcused(logged)).length} of ${history.length} commands count as saved`,
  );
  const [one, other] = await Promise.all(
    devices.map(({ page }) => page.evaluate(async () => (await collector()).localState())),
  );
  const backend = await devices[0]!.page.evaluate(async () => {
    const { backendState, store } = await collector();
    return backendState(store.getState().loginReducer.uid!);
  });
  const pictures = Object.values(backend).flatMap(({ image }) => (typeof image === 'string' ? [image] : []));
  const missing = await Promise.all(
    pictures.map(async (image) => {
      const { ok } = await fetch(`${address}/storage/v1/object/public/${image}`);
      return ok ? [] : [`the picture ${image} is gone`];
    }),
  );
  const problems = [
    ...differences(one!, backend).map((line) => `A and backend: ${line}`),
    ...differences(other!, backend).map((line) => `B and backend: ${line}`),
    ...lostChanges(history, backend),
    ...missing.flat(),
    ...devices.flatMap(({ name, errors }) => errors.map((error) => `${name}: ${error}`)),
  ];
  await Promise.all(devices.map(({ context }) => context.close()));
  return problems;
}

async function newAccount(browser: Browser, address: string): Promise<string> {
  const context = await browser.newContext(PHONE);
  const page = await context.newPage();
  await page.goto(`${address}/e2e/page/`);
  const email = await signUp(page);
  await context.close();
  return email;
}

const anyFault = (random: Random) => ({
  kind: FAULTS[random(FAULTS.length)],
  path: '/rest/v1/*',
  times: String(1 + random(3)),
  milliseconds: String(50 + random(800)),
});
