// Prints the table of speeds, or only the rows whose name contains a given word. Each row is compared with something
// that is measured in the same run.
import { closeBrowsers, launch } from '../e2e/support/browser';
import { startProduct } from '../e2e/support/product';
import { withinLimit, type Row } from './row';

/** Every row that a file of this folder exports. Files are imported in the order of their names. */
const modules = import.meta.glob<Record<string, unknown>>(['./*.ts', '!./main.ts', '!./row.ts'], {
  eager: true,
});
const isRow = (value: unknown): value is Row => value instanceof Object && 'measure' in value;
const ROWS = Object.values(modules).flatMap((module) => Object.values(module).flat().filter(isRow));

const [, , wanted = ''] = process.argv;

console.log('Building and starting Varnelle …');
const product = await startProduct();
let browser = await launch();

const WIDTHS = [44, 34, 12, 12, 9, 12];
const line = (...cells: string[]) =>
  console.log(
    cells
      .map((cell, column) => (column < 2 ? cell.padEnd(WIDTHS[column]!) : cell.padStart(WIDTHS[column]!)))
      .join(''),
  );

line('', 'against', 'measured', 'against', 'ratio', 'good up to');
for (const { name, against, unit, good, measure } of ROWS.filter(({ name }) =>
  name.toLowerCase().includes(wanted.toLowerCase()),
)) {
  try {
    const found = await withinLimit(measure({ address: product.address, program: product.program, browser }));
    const figure = (value: number) => `${value < 100 ? value.toPrecision(3) : Math.round(value)} ${unit}`;
    const ratio = found.measured / found.against;
    const verdict = `${ratio.toFixed(2)}${ratio > good ? ' !' : '  '}`;
    line(name, against, figure(found.measured), figure(found.against), verdict, good.toFixed(2));
  } catch (error) {
    process.exitCode = 1;
    line(name, `failed: ${(error as Error).message}`);
    // Closes the browser, whose pages may still be working and would slow down the next row.
    await closeBrowsers();
    browser = await launch();
  }
}

await closeBrowsers();
await product.stop();
// A measurement that has timed out may keep the process alive.
process.exit();
