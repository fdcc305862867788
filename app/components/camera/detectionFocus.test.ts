/*
 * Runs the detection focus against a fake camera and a fake clock. The camera accepts each request
 * and notes it as text, but answers only when a test calls settle. The tests feed in frames, let
 * time pass and compare the notes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Quad } from '@platform/vision';
import { liveValue } from '@app/utils/liveValue';
import { createDetectionFocus, type DetectionFocus } from './detectionFocus';

const card = (x: number, y: number, size = 100): Quad => [
  [x - size / 2, y - size / 2],
  [x + size / 2, y - size / 2],
  [x + size / 2, y + size / 2],
  [x - size / 2, y + size / 2],
];

let asked: string[];
let settle: (isSharp: boolean) => void;
let focus: DetectionFocus;

beforeEach(() => {
  vi.useFakeTimers({ now: 10_000 });
  asked = [];
  focus = createDetectionFocus({
    focusCamera({ x, y }, kind, onSettled) {
      asked.push(`${kind} ${x},${y}`);
      // Replaced at each request, so a test answers the latest one.
      settle = (isSharp) => onSettled?.(isSharp);
      return true;
    },
    resetCameraFocus: () => asked.push('reset'),
    cameraLayout: liveValue({ width: 400, height: 800 }),
    cameraStartedRef: { current: true },
  });
});

const wait = (ms: number) => vi.advanceTimersByTime(ms);

test('goes to the largest card, and again only when that has moved away', () => {
  focus.observe([card(50, 50, 40), card(200, 300)]);
  // The middle of this card reaches 35 pixels from its centre, and the focus point is only 30
  // away.
  focus.observe([card(230, 300)]);
  expect(asked).toEqual(['auto 200,300']);
  // Now the point is outside, but the last move was under 300 ms ago, so this one waits.
  focus.observe([card(300, 300)]);
  expect(asked).toHaveLength(1);
  wait(300);
  expect(asked).toEqual(['auto 200,300', 'auto 300,300']);
});

test('asks again once a second while the card is blurred, and lets go a second after it has gone', () => {
  // The first frame's request clears the blur, so it counts from 100 ms: refocusing comes at 1100
  // and 2100 ms, and the frames end at 2500.
  for (let frame = 0; frame < 25; frame++) {
    focus.observe([card(200, 300)], true);
    wait(100);
  }
  expect(asked).toEqual(['auto 200,300', 'refocus 200,300', 'refocus 200,300']);
  focus.observe([]);
  wait(999);
  expect(asked).toHaveLength(3);
  wait(1);
  expect(asked.at(-1)).toBe('reset');
});

test('a tap on the card leads it there; one beside the card does nothing', () => {
  focus.observe([card(200, 300)]);
  focus.tap({ x: 20, y: 20 });
  focus.tap({ x: 210, y: 310 });
  wait(1000);
  focus.observe([card(215, 300)]);
  expect(asked).toEqual(['auto 200,300', 'tap 210,310']);
  focus.observe([card(350, 300)]);
  expect(asked.at(-1)).toBe('auto 350,300');
});

test('gives up after three failures in a row', () => {
  focus.observe([card(200, 300)]);
  // Two failures each bring another try after 300 ms, the third none. The fourth answer goes to
  // the third request again.
  for (let failure = 0; failure < 4; failure++) {
    settle(false);
    wait(5000);
  }
  expect(asked).toEqual(Array(3).fill('auto 200,300'));
});
