// npm run sync-test: tries seeds one after the other, or the one that is named.
import { parseArgs } from 'node:util';
import { launch } from '../browser';
import { startProduct } from '../product';
import { trySync } from './trial';

const { values } = parseArgs({
  args: process.argv.slice(2),
  options: {
    seed: { type: 'string', default: '1' },
    steps: { type: 'string', default: '400' },
    seeds: { type: 'string', default: '1' },
    address: { type: 'string' },
    log: { type: 'boolean' },
  },
});

const product = values.address ? null : await startProduct();
const address = values.address ?? product!.address;
const browser = await launch();
const first = Number(values.seed);
for (let seed = first; seed < first + Number(values.seeds); seed++) {
  const started = Date.now();
  const tell = (line: string) => {
    if (values.log) console.log(`${((Date.now() - started) / 1000).toFixed(1)} ${line}`);
  };
  const problems = await trySync({ address, browser, seed, steps: Number(values.steps), tell });
  const seconds = Math.round((Date.now() - started) / 1000);
  console.log(
    `Seed ${seed}: ${problems.length ? `${problems.length} problems` : 'all level'} after ${seconds} s`,
  );
  for (const problem of problems) console.log(`  ${problem}`);
  if (problems.length) process.exitCode = 1;
}
await browser.close();
await product?.stop();
