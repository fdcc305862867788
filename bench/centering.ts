// How exactly the borders of cards are measured.
import { lockFromFrame } from '../app/lib/centering/capture';
import { measureCard } from '../platform/vision/centering/measure';
import type { Quad } from '../platform/vision/plane';
import {
  cornersOf,
  DARK_TABLE,
  dice,
  drawScene,
  LIGHT_TABLE,
  SILVER,
  YELLOW,
} from '../platform/vision/centering/testing/scene';
import type { Row } from './row';

const SCENES = 200;

interface Trial {
  /** Points of a hundred between the measured share and the true one, on the worse axis. */
  off: number;
  isClean: boolean;
}

let trials: Trial[] | undefined;
/** Together, since drawing takes far longer than measuring. */
const measured = () => (trials ??= Array.from({ length: SCENES }, (_, seed) => tryScene(seed)));

function tryScene(seed: number): Trial {
  const next = dice(seed);
  const [across, along] = [0.5 + next() * 0.2, 0.5 + next() * 0.2];
  const whole = 5 + next() * 2;
  const scene = {
    ...{ width: 720, height: 1280, scale: 6.2 + next() * 1.4, seed },
    borders: {
      left: across * whole,
      right: (1 - across) * whole,
      top: along * whole,
      bottom: (1 - along) * whole,
    },
    border: seed % 2 ? SILVER : YELLOW,
    table: seed % 4 < 2 ? DARK_TABLE : LIGHT_TABLE,
    tilt: [next() * 30 - 15, next() * 30 - 15, next() * 16 - 8] as const,
    ...{ grain: 2 + next() * 4, blur: 0.8 + next(), shade: next() * 0.4 },
  };
  // As far off as the detector's outlines usually are.
  const astray = () => (next() - 0.5) * 5 * scene.scale;
  const outline = cornersOf(scene).map(([x, y]) => [x + astray(), y + astray()]) as unknown as Quad;
  const frame = measureCard(drawScene(scene), [outline]);
  const lock = frame && lockFromFrame(frame);
  const [top, right, bottom, left] = lock?.edges ?? [];
  if (!top || !right || !bottom || !left) return { off: Infinity, isClean: false };
  const miss = (one: number, other: number, share: number) =>
    Math.abs((100 * one) / (one + other) - 100 * share);
  const off = Math.max(miss(left.width, right.width, across), miss(top.width, bottom.width, along));
  return { off, isClean: lock!.clean };
}

export const exact: Row = {
  name: 'Centering off by more than a point',
  against: 'five in a hundred',
  unit: '%',
  good: 1,
  measure: async () => ({
    measured: (100 * measured().filter(({ off }) => !(off <= 1)).length) / SCENES,
    against: 5,
  }),
};

export const trusted: Row = {
  name: 'Centering, the worst without a doubt',
  against: 'three points',
  unit: 'points',
  good: 1,
  measure: async () => ({
    measured: Math.max(...measured().map(({ off, isClean }) => (isClean ? off : 0))),
    against: 3,
  }),
};
