// Tests that the scanner's own detector names the made-up cards when the drawn phone holds them before its camera.
import { createRequire } from 'node:module';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { beforeAll, expect, test } from 'vitest';
import { CardTracker, nameCards, readScene, type FoundCard } from '../../platform/vision/detector';
import { HashIndex, packHashes } from '../../platform/vision/hashIndex';
import type { OpenCv } from '../../platform/vision/opencv';
import { setsOf } from '../../server/catalog/cards/catalogue';
import { cardFace } from '../../server/catalog/faces';
import { drawCard, hashCard } from '../../server/catalog/pictures';
import { binderPage, paintScene, type HeldCard, type Scene } from './scenes';

const WISH = { maxDistance64: 18, maxDistance256: 70, minConfidence: 0.5, maxCards: 1 };
const [LIVE, STILL] = [
  { ...WISH, isLive: true },
  { ...WISH, isLive: false },
];

const cardsOf = (from: number, to: number) =>
  setsOf(3)
    .slice(from, to)
    .flatMap((set) => set.items())
    .filter((card) => !card.sealed && card.hasPicture);
const CARDS = cardsOf(10, 20);
/** Ten cards that the detector has to name. */
const HELD = Array.from({ length: 10 }, (_, at) => CARDS[Math.floor((at * CARDS.length) / 10)]!);
const STRANGER = cardsOf(30, 40)[20]!;

const context = createCanvas(540, 960).getContext('2d');
const index = new HashIndex();
let cv: OpenCv;
let pictures: unknown[];
let stranger: unknown;

/** Removes the library's `then` method: the test runner awaits every import, which would never end. */
async function loadOpenCv(): Promise<OpenCv> {
  const library = createRequire(import.meta.url)('@techstark/opencv-js');
  delete library.then;
  if (!library.Mat) await new Promise((resolve) => (library.onRuntimeInitialized = resolve));
  return library;
}

beforeAll(async () => {
  index.replace(packHashes(CARDS.map((card) => ({ id: String(card.id), ...hashCard(cardFace(card)) }))));
  const draw = async (card: (typeof CARDS)[number]) => loadImage(Buffer.from(await drawCard(cardFace(card))));
  [cv, pictures, stranger] = await Promise.all([loadOpenCv(), Promise.all(HELD.map(draw)), draw(STRANGER)]);
});

function look(scene: Scene) {
  paintScene(context as never, 540, 960, scene);
  return readScene(cv, context.getImageData(0, 0, 540, 960) as never);
}

const held = (more: Partial<HeldCard> = {}, at = 0): HeldCard => ({
  picture: pictures[at],
  x: 0.5,
  y: 0.85,
  width: 0.6,
  ...more,
});

test.each<[string, Partial<HeldCard>, Omit<Scene, 'cards'>]>([
  ['straight', {}, {}],
  ['tilted and leaning', { turn: 14, lean: 0.08 }, {}],
  ['upside down', { turn: 178 }, {}],
  ['far away', { width: 0.3 }, {}],
  ['in dim light', {}, { light: 0.25 }],
  ['held by a thumb before a full table', { isHeld: true, turn: -4 }, { clutter: 14 }],
  ['under a lamp', {}, { glare: { x: 0.68, y: 1.15, radius: 0.12 } }],
])('names a card that is %s', (_, card, scene) => {
  const named = HELD.filter((card_, at) => {
    const [found] = nameCards(look({ ...scene, cards: [held(card, at)] }), index, STILL);
    return found?.prints?.some(({ id }) => id === String(card_.id));
  });
  expect(named.length).toBeGreaterThanOrEqual(9);
});

test('offers a card with many reprints among them, whatever the hand does', async () => {
  const reprinted = cardsOf(0, Infinity).find(({ id }) => id === 30_070_086)!;
  const prints = cardsOf(0, Infinity).filter(({ drawing }) => drawing === reprinted.drawing);
  const all = new HashIndex();
  all.replace(packHashes(prints.map((card) => ({ id: String(card.id), ...hashCard(cardFace(card)) }))));
  const picture = await loadImage(Buffer.from(await drawCard(cardFace(reprinted))));
  const offered = Array.from({ length: 12 }, (_, at) => {
    const [card] = nameCards(look({ cards: [held({ picture, turn: at / 2, isHeld: true })] }), all, LIVE);
    return card?.prints?.some(({ id }) => id === String(reprinted.id));
  });
  expect(offered).toEqual(Array(12).fill(true));
});

test('gives a card that it does not know an outline that stays, and no name', () => {
  const tracker = new CardTracker(index);
  const seen = Array.from({ length: 12 }, (_, at) =>
    tracker.look(look({ cards: [held({ picture: stranger, turn: Math.sin(at) })] }), LIVE),
  );
  expect(seen.flat().filter(({ nearest }) => nearest)).toEqual([]);
  expect(seen.slice(6).every((cards) => cards.length === 1)).toBe(true);
});

test('outlines an unknown card at once where a known one lay, and whichever of its edges it follows', () => {
  const tracker = new CardTracker(index);
  const outlines = (card: Partial<HeldCard>) => tracker.look(look({ cards: [held(card)] }), LIVE).length;
  outlines({});
  expect(outlines({ picture: stranger })).toBe(1);

  tracker.forget();
  // The sleeve in one picture, the printed frame in the next.
  const seen = Array.from({ length: 9 }, (_, at) =>
    outlines({ picture: stranger, width: at % 2 ? 0.5 : 0.6 }),
  );
  expect(seen.slice(5)).toEqual([1, 1, 1, 1]);
});

test('names all nine cards of a binder page, and follows them', () => {
  const tracker = new CardTracker(index);
  for (let at = 0; at < 6; at++) {
    const scene = look({ cards: binderPage(pictures, 1 + Math.sin(at / 3)) });
    const names = tracker.look(scene, { ...LIVE, maxCards: 9 }).flatMap(({ prints }) => prints ?? []);
    expect(HELD.slice(0, 9).filter((card) => names.some(({ id }) => id === String(card.id)))).toHaveLength(9);
  }
});

test('tells of the one card of a binder page that it does not know', () => {
  const tracker = new CardTracker(index);
  const page = [...pictures.slice(0, 8), stranger];
  const seen = Array.from({ length: 8 }, (_, at) =>
    tracker.look(look({ cards: binderPage(page, 1 + Math.sin(at / 3)) }), { ...LIVE, maxCards: 9 }),
  );
  expect(seen.at(-1)!.map(({ nearest }) => nearest !== undefined)).toEqual([...Array(8).fill(true), false]);
});

test('keeps a name that was in doubt over one bad picture', () => {
  const tracker = new CardTracker(index);
  const isNamedIn = (light: number) => {
    const scene = { cards: [held({}, 1)], glare: { x: 0.68, y: 0.75, radius: 0.2 }, light };
    return tracker.look(look(scene), LIVE).some(({ nearest }) => nearest);
  };
  expect([1, 1, 0, 1].map(isNamedIn)).toEqual([false, true, false, true]);
});

test('lets go of a card as soon as another one lies in its place', () => {
  const tracker = new CardTracker(index);
  const nameOf = (at: number) =>
    tracker.look(look({ cards: [held({}, at)] }), LIVE)[0]?.prints?.map(({ id }) => id);
  for (const at of [0, 1]) {
    nameOf(at);
    expect(nameOf(at)).toContain(String(HELD[at]!.id));
  }
});

/** How far the outline's worst corner is off the card's, in card widths. */
function offEdges({ corners }: FoundCard, { x, y, width, turn = 0 }: HeldCard): number {
  const [cos, sin] = [Math.cos((turn * Math.PI) / 180), Math.sin((turn * Math.PI) / 180)];
  const [w, h] = [width / 2, (width * 88) / 63 / 2];
  const edges = [[-w, -h] as const, [w, -h] as const, [w, h] as const, [-w, h] as const];
  const off = edges.map(([u, v], at) => {
    const [seenX, seenY] = corners[at]!;
    return Math.hypot(x + u * cos - v * sin - seenX / 540, y + u * sin + v * cos - seenY / 540);
  });
  return Math.max(...off) / width;
}

test.each([12, -15])('outlines a card on its edges once it lies still after a turn of %d degrees', (turn) => {
  const tracker = new CardTracker(index);
  tracker.look(look({ cards: [held()] }), LIVE);
  const turned = look({ cards: [held({ turn })] });
  const [card] = Array.from({ length: 10 }, () => tracker.look(turned, LIVE)).at(-1)!;
  expect(offEdges(card!, held({ turn }))).toBeLessThan(0.02);
});

test.each([-0.5, 0.5, 1])('outlines each card of a page on its own edges at %d degrees', (turn) => {
  const tracker = new CardTracker(index);
  const cards = binderPage(pictures, turn);
  const page = look({ cards });
  const seen = Array.from({ length: 8 }, () => tracker.look(page, { ...LIVE, maxCards: 9 })).at(-1)!;
  const named = seen.filter(({ nearest }) => nearest);
  const off = named.map((found) => Math.min(...cards.map((card) => offEdges(found, card))));
  expect(Math.max(...off)).toBeLessThan(0.07);
});

test('finds no card on a table without any', () => {
  const tracker = new CardTracker(index);
  for (let seed = 1; seed <= 150; seed++) {
    const cards = tracker.look(look({ cards: [], clutter: 6 + (seed % 20), seed }), LIVE);
    expect(cards.filter(({ nearest }) => nearest)).toEqual([]);
  }
});
