// Prints the table of speeds, or of those whose name holds a given word. A row says what it is measured against, and both
// come from this run.
import { launch } from '../e2e/support/browser';
import { startProduct } from '../e2e/support/product';
import { memory } from './catalogue-memory';
import { arranging, blanks, flinging } from './card-list';
import { commonestWord, commonWord, screen, search } from './catalogue-reads';
import { cellsOfCopy } from './cells';
import { addedCopy, listValues } from './collection';
import { row as firstPaint } from './first-paint';
import { row as firstSync } from './first-sync';
import { row as idleAction } from './idle-action';
import { row as install } from './install';
import { row as openCard } from './open-card';
import { row as plus } from './plus';
import type { Row } from './row';
import { row as scriptSize } from './script-size';
import { row as setsAtStart } from './sets-at-start';
import { row as sheet } from './sheet';
import { row as synchronousWrite } from './synchronous-write';
import { row as tabSwitch } from './tab-switch';

const ROWS: Row[] = [
  firstPaint,
  scriptSize,
  setsAtStart,
  idleAction,
  sheet,
  tabSwitch,
  openCard,
  plus,
  install,
  synchronousWrite,
  addedCopy,
  cellsOfCopy,
  listValues,
  firstSync,
  search,
  commonWord,
  commonestWord,
  screen,
  memory,
  arranging,
  ...flinging,
  blanks,
];

const [, , wanted = ''] = process.argv;

console.log('Building and starting Varnelle …');
const product = await startProduct();
const browser = await launch();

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
  const found = await measure({ address: product.address, browser });
  const figure = (value: number) => `${value < 100 ? value.toPrecision(3) : Math.round(value)} ${unit}`;
  const ratio = found.measured / found.against;
  const verdict = `${ratio.toFixed(2)}${ratio > good ? ' !' : '  '}`;
  line(name, against, figure(found.measured), figure(found.against), verdict, good.toFixed(2));
}

await browser.close();
await product.stop();
