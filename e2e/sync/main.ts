// npm run sync-test: runs the given seed and the ones after it, or without one the seeds in `seeds.ts`.
import { parseArgs } from 'node:util';
import { launch } from '../support/browser';
import { startProduct } from '../support/product';
import { SEEDS } from './seeds';
import { trySync } from './trial';

const { values } = parseArgs({
  args: process.argv.slice(2),
  options: {
    seed: { type: 'string' },
    steps: { type: 'string', default: '400' },
    seeds: { type: 'string', default: '1' },
    address: { type: 'string' },
    log: { type: 'boolean' },
  },
});

/**
 * With `--address` the trials use a server that runs already. None is started here, so none is
 * stopped at the end.
 */
const product = values.address ? null : await startProduct();
const address = values.address ?? product!.address;
const browser = await launch();
const trials =
  values.seed === undefined
    ? SEEDS
    : Array.from({ length: Number(values.seeds) }, (_, place) => {
        // `--seed 5 --seeds 3` tries the seeds 5, 6 and 7, with 400 steps each unless `--steps` is
        // given. Without `--seed`, both other options are ignored.
        return { seed: Number(values.seed) + place, steps: Number(values.steps) };
      });
for (const trial of trials) {
  const started = Date.now();
  const tell = (line: string) => {
    if (values.log) console.log(`${((Date.now() - started) / 1000).toFixed(1)} ${line}`);
  };
  const problems = await trySync({ ...trial, address, browser, tell });
  const seconds = Math.round((Date.now() - started) / 1000);
  console.log(
    `Seed ${trial.seed}: ${problems.length ? `${problems.length} problems` : 'all level'} after ${seconds} s`,
  );
  for (const problem of problems) console.log(`  ${problem}`);
  // Sets the exit code without exiting, so the remaining trials still run and the browser and
  // server are stopped below.
  if (problems.length) process.exitCode = 1;
}
await browser.close();
await product?.stop();
