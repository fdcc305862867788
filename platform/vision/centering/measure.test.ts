/*
 * Draws card scenes with known borders, tilt, blur or sleeve and checks what `measureCard` makes
 * of them. `measure` fills in a default scene, shifts the card's true corners into a rough outline
 * and passes both on. The tests then compare the returned widths, reasons and design with what was
 * drawn.
 */
import { expect, test } from 'vitest';
import { CENTERING_BACK_HASHES } from './backs';
import { measureCard } from './measure';
import type { Quad } from '../plane';
import { REASONS } from './reasons';
import { paintBack } from './testing/backPicture';
import { cornersOf, DARK_TABLE, drawScene, LIGHT_TABLE, SILVER, YELLOW, type Scene } from './testing/scene';

const BORDERS = { left: 3, right: 2, top: 2.6, bottom: 3.4 };

/** Measures from an outline that lies beside the card, as the detector's often does. */
function measure(scene: Partial<Scene>) {
  const whole = { width: 540, height: 760, scale: 7, borders: BORDERS, grain: 3, ...scene };
  // Every corner moves 14 pixels right and, in turn, 9 down or 12 up. At 7 pixels a millimetre
  // that is over 2 mm, beyond `NEAR_MM`, so the second search around the found corners runs too.
  const outline = cornersOf(whole).map(([x, y], at) => [x + 14, y + (at % 2 ? -12 : 9)]) as unknown as Quad;
  return measureCard(drawScene(whole), [outline]);
}

const widths = (frame: ReturnType<typeof measure>) => frame?.edges.map((edge) => edge && edge.width);
/**
 * Bit 5 alone, a mask of 32, gives `rival_cut_edge`. A missing frame counts as 0, so an empty list
 * doesn't prove that a card was found.
 */
const reasonsOf = (mask = 0) => REASONS.filter((_, code) => mask & (1 << code));

test.each<[string, Partial<Scene>]>([
  ['yellow on a dark table', { border: YELLOW, table: DARK_TABLE }],
  ['silver on a light one', { border: SILVER, table: LIGHT_TABLE, seed: 3 }],
  ['tilted and turned', { tilt: [12, -9, 6], scale: 6 }],
])('measures all four borders: %s', (_, scene) => {
  const frame = measure(scene);
  expect(reasonsOf(frame?.hintMask)).toEqual([]);
  const expected = [BORDERS.top, BORDERS.right, BORDERS.bottom, BORDERS.left];
  // One digit of closeness means within 0.05 mm.
  for (const [side, width] of widths(frame)!.entries()) expect(width).toBeCloseTo(expected[side]!, 1);
});

test('finds no card on an empty table, nor one that is cut off', () => {
  expect(measure({ isEmpty: true })).toBeNull();
  expect(measure({ middle: [120, 380] })).toBeNull();
});

test('measures a card in its sleeve, and says that it should come out', () => {
  const frame = measure({ sleeve: 2 });
  expect(widths(frame)![1]).toBeCloseTo(BORDERS.right, 1);
  expect(reasonsOf(frame?.verdictReasons)).toEqual(['rival_cut_edge']);
});

test('a card without borders gets no confident widths', () => {
  const frame = measure({ borders: { left: 0, right: 0, top: 0, bottom: 0 } });
  // A side may be null or doubted, but the frame itself must exist: undefined wouldn't equal an
  // empty list.
  expect(frame?.edges.filter((edge) => edge && !edge.firstDoubt)).toEqual([]);
});

test('a picture that is too small, out of focus or too close to the card says so', () => {
  // `verdictReasons` leaves out the doubts of single sides, such as `faint_edge`.
  expect(reasonsOf(measure({ middle: [314, 380] })?.verdictReasons)).toEqual(['out_of_frame']);
  expect(reasonsOf(measure({ scale: 4 })?.verdictReasons)).toEqual(['low_resolution']);
  expect(reasonsOf(measure({ blur: 5 })?.verdictReasons)).toEqual(['blurred']);
});

test.each(CENTERING_BACK_HASHES.map((row, at) => [row.design, at] as const))(
  'knows the back %s of row %i, either way up',
  (design, at) => {
    const paint = paintBack(CENTERING_BACK_HASHES[at]!);
    const turned: typeof paint = (x, y) => paint(1 - x, 1 - y);
    const scene = { border: [30, 60, 150], width: 420, height: 580, scale: 5.5 } as const;
    // Odd rows are painted upright and even ones turned by half, so each row is tried one way up.
    expect(measure({ ...scene, paint: at % 2 ? paint : turned })?.design).toBe(design);
  },
);
