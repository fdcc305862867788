// npm run recognise -- <folder>: runs the app's detector on photographs and counts how many cards it names right and
// wrong. The folder contains the pictures, `truth.json` with the cards on each, and `ref-hashes.json`.
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { BINDER_MAX_CARDS, matchConfidenceValues, stillFrameMatchValues } from '@app/config/scannerSettings';
import { findCards, readScene, type FoundCard, type Pixels } from '../../platform/vision/detector';
import { HashIndex, packHashes, type HashEntry } from '../../platform/vision/hashIndex';
import { loadOpenCv } from '../../platform/vision/opencv';
import { englishHashes } from './englishHashes';

/** The cards on a photograph. Corners and boxes are fractions of its width and height. */
interface Truth {
  cards: number;
  /** Those cards whose hashes are in `ref-hashes.json`, each with all prints of the same drawing. */
  known: { refs: string[]; corners: [number, number][] }[];
}

const [, , folder = ''] = process.argv;
const read = async <Content>(name: string) =>
  JSON.parse(await readFile(join(folder, name), 'utf8')) as Content;

const truth = Object.entries(await read<Record<string, Truth>>('truth.json'));
const real = await read<HashEntry[]>('ref-hashes.json');
const index = new HashIndex();
index.replace(packHashes([...real, ...(await englishHashes())]));
const cv = await loadOpenCv();

const LIMITS = {
  live: { ...matchConfidenceValues.default, isLive: true },
  still: { ...stillFrameMatchValues('default'), isLive: false },
};

for (const [kind, limits] of Object.entries(LIMITS)) {
  const single = { right: 0, of: 0 };
  const group = { right: 0, of: 0 };
  const times: Record<string, number[]> = { one: [], many: [] };
  let [wrong, strangers, named] = [0, 0, 0];
  for (const [file, { cards, known }] of truth) {
    const pixels = await readPixels(join(folder, file));
    const started = performance.now();
    const found = findCards(readScene(cv, pixels), index, limits, cards > 1 ? BINDER_MAX_CARDS : 1);
    times[cards > 1 ? 'many' : 'one']!.push(performance.now() - started);
    const names = found.filter(({ nearest }) => nearest);
    if (known.length === 0) {
      strangers++;
      if (names.length > 0) named++;
      continue;
    }
    const tally = cards > 1 ? group : single;
    tally.of += known.length;
    const open = [...known];
    for (const card of names) {
      const at = open.findIndex(({ corners }) => isAt(card, corners, pixels));
      if (at >= 0 && open[at]!.refs.includes(card.nearest!.id)) {
        tally.right++;
        open.splice(at, 1);
      } else if (at >= 0 || known.length === cards) wrong++;
    }
  }
  const median = (all: number[]) => all.sort((a, b) => a - b)[all.length >> 1]?.toFixed(0);
  console.log(
    `${kind.padEnd(6)} single cards ${single.right} of ${single.of}, in groups ${group.right} of ${group.of}, ` +
      `wrong ${wrong}, unknown cards named ${named} of ${strangers}, ` +
      `${median(times.one!)} ms a card, ${median(times.many!)} ms a page`,
  );
}
// The library keeps the program alive.
process.exit();

async function readPixels(path: string): Promise<Pixels> {
  const image = await loadImage(path);
  const context = createCanvas(image.width, image.height).getContext('2d');
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, image.width, image.height);
}

/** Whether the middle of the found card is within the known card's outline, or close to it. */
function isAt({ middle }: FoundCard, corners: [number, number][], { width, height }: Pixels): boolean {
  const xs = corners.map(([x]) => x * width);
  const ys = corners.map(([, y]) => y * height);
  const within = (value: number, all: number[]) => value > Math.min(...all) && value < Math.max(...all);
  return within(middle[0], xs) && within(middle[1], ys);
}
