// Prints the table of speeds. A row says what it is measured against, and both come from this run.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { launch } from '../e2e/browser';
import { startServer } from '../server/start';
import { row as firstPaint } from './first-paint';
import type { Row } from './row';
import { row as scriptSize } from './script-size';
import { row as synchronousWrite } from './synchronous-write';

const ROWS: Row[] = [firstPaint, scriptSize, synchronousWrite];

const folder = await mkdtemp(join(tmpdir(), 'varnelle-bench-'));
const pages = join(folder, 'pages');
await build({ configFile: 'e2e/vite.config.ts', logLevel: 'warn', build: { outDir: pages } });
const server = await startServer({ data: join(folder, 'data'), pages, say: console.log });
const browser = await launch();

const WIDTHS = [44, 34, 12, 12, 9, 12];
const line = (...cells: string[]) =>
  console.log(
    cells
      .map((cell, column) => (column < 2 ? cell.padEnd(WIDTHS[column]!) : cell.padStart(WIDTHS[column]!)))
      .join(''),
  );

line('', 'against', 'measured', 'against', 'ratio', 'good up to');
for (const { name, against, unit, good, measure } of ROWS) {
  const found = await measure({ address: server.address, browser });
  const figure = (value: number) => `${value.toPrecision(3)} ${unit}`;
  const ratio = found.measured / found.against;
  const verdict = `${ratio.toFixed(2)}${ratio > good ? ' !' : '  '}`;
  line(name, against, figure(found.measured), figure(found.against), verdict, good.toFixed(2));
}

await browser.close();
await server.close();
await rm(folder, { recursive: true });
