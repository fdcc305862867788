/*
 * Feeds made-up measurements to the capture logic and checks when a hold starts, restarts and
 * locks. One helper builds a picture's measurements, and another plays a list of them through a
 * capture at a tenth of a second apiece. Each test gets its own capture, so no hold carries over.
 */
import { R, type MeasuredFrame } from '@platform/vision/centering';
import { expect, test } from 'vitest';
import { createCapture, HOLDING, IDLE, lockFromFrame, LOCKED, MISSING_SIDE, RESTARTS } from './capture';

const EDGE = { width: 3, widthStart: 3, widthEnd: 3, angle: 0, snr: 9, reasons: 0, firstDoubt: 0 };

/**
 * `width` and `hasLeft` touch only the fourth edge, the left one. No reason is -1 and not 0, since
 * 0 would set the first bit of the mask.
 */
function frame({ x = 0.2, width = 3, reason = -1, hasLeft = true } = {}): MeasuredFrame {
  const mask = reason < 0 ? 0 : 1 << reason;
  return {
    corners: [
      [x, 0.2],
      [x + 0.5, 0.2],
      [x + 0.5, 0.6],
      [x, 0.6],
    ],
    srcToMm: [],
    edges: [EDGE, EDGE, EDGE, hasLeft ? { ...EDGE, width } : null],
    verdictReasons: mask,
    hintMask: mask,
    isBack: false,
    design: null,
  };
}

/** The states after these pictures, ten a second. */
function feed(frames: (MeasuredFrame | null)[], capture = createCapture()) {
  // The key stays 0, so a restart here comes from a lost or moved card, not from a changed design.
  return { capture, states: frames.map((each, at) => capture.update(at / 10, each, 0)) };
}
const many = (count: number, of = frame()) => Array<MeasuredFrame>(count).fill(of);

test('a card that is held still locks within a second, and stays locked', () => {
  const { capture, states } = feed([...many(10), null]);
  expect(states[0]!.state).toBe(IDLE);
  expect(states[1]!.state).toBe(HOLDING);
  expect(states.at(-1)!.state).toBe(LOCKED);
  expect(capture.result).toMatchObject({ clean: true, edges: [{}, {}, {}, { width: 3, unstable: false }] });
  capture.rescan();
  expect(capture.result).toBeNull();
});

test.each([
  ['it goes away', null, RESTARTS.noCard],
  ['it moves', frame({ x: 0.3 }), RESTARTS.moved],
])('the hold begins anew when %s', (_, next, reason) => {
  // Four pictures give three good ones, as the first only starts the agreement. The fifth breaks
  // the hold, and the two after it can't bring the count back to three.
  const { states } = feed([...many(4), next, ...many(2, next ?? frame())]);
  expect(states[4]!.restarted).toBe(reason);
  expect(states.at(-1)!.good).toBeLessThan(3);
});

test('what is never measured well locks as a guess once the time is up', () => {
  // Fifty pictures span 4.9 seconds, enough to pass the cap of 3.5 that runs from the second
  // picture.
  const blurred = feed(many(50, frame({ reason: R.blurred })));
  expect(blurred.states[10]).toMatchObject({ state: HOLDING, good: 0, problem: R.blurred });
  expect(blurred.capture.result?.clean).toBe(false);
  const { capture, states } = feed(many(50, frame({ hasLeft: false })));
  expect(states[5]!.problem).toBe(MISSING_SIDE);
  expect(capture.result?.edges[3]).toBeNull();
});

test('a side that changes from picture to picture is unstable', () => {
  // The lock falls on the sixth picture with the widths 3, 2, 3, 2, 3. Their median is 3 and two
  // of five lie 1 mm off, which is more than a quarter of them.
  const { capture } = feed([2, 3, 2, 3, 2, 3, 2].map((width) => frame({ width })));
  expect(capture.result?.edges.map((edge) => edge?.unstable)).toEqual([false, false, false, true]);
});

test('a photo locks by itself, also when it is a poor one', () => {
  expect(lockFromFrame(frame())?.clean).toBe(true);
  expect(lockFromFrame(frame({ reason: R.clipped }))?.clean).toBe(false);
});
