/*
 * Runs the measuring loop against a mocked vision module that finds the same card in every
 * picture. The helper setUp collects each lock handed to onLock and lets the test decide whether
 * it is wanted, while film feeds pictures one after another. The tests then count the locks.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import type { CenteringLock } from '@app/lib/centering/faces';

const EDGE = { width: 3, widthStart: 3, widthEnd: 3, angle: 0, snr: 9, reasons: 0, firstDoubt: 0 };
const CARD = {
  corners: [
    [0.2, 0.2],
    [0.7, 0.2],
    [0.7, 0.6],
    [0.2, 0.6],
  ],
  edges: [EDGE, EDGE, EDGE, EDGE],
  srcToMm: [],
  verdictReasons: 0,
  hintMask: 0,
  isBack: false,
  design: null,
};

/**
 * Vitest moves vi.mock above the other code, so the mocks its factory uses must be hoisted too.
 */
const vision = vi.hoisted(() => ({ measure: vi.fn(), flatten: vi.fn() }));
vi.mock('@platform/vision', () => ({ vision }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: () => {} }));

const { createMeasuring } = await import('./measuring');

beforeEach(() => {
  vision.measure.mockResolvedValue(CARD);
  vision.flatten.mockResolvedValue({ hashes: [] });
});

function setUp(wants: (lock: CenteringLock) => boolean) {
  const locks: CenteringLock[] = [];
  const measuring = createMeasuring({
    isMeasuring: () => true,
    isArmed: () => true,
    slot: () => 0,
    pause: () => 0,
    onStatus: () => {},
    onLock(lock) {
      locks.push(lock);
      return wants(lock);
    },
  });
  const film = async (frames: number) => {
    for (let frame = 0; frame < frames; frame++) {
      measuring.onFrame({ take: () => ({}) as never });
      // A picture that arrives during a measurement is dropped, so each must finish before the
      // next is sent.
      await vi.waitFor(() => expect(measuring.isBusy()).toBe(false));
    }
  };
  return { measuring, film, locks };
}

test('a card is taken once, until it is asked for again', async () => {
  const { measuring, film, locks } = setUp(() => true);
  await film(20);
  expect(locks).toHaveLength(1);
  expect(locks[0]).toMatchObject({ face: 'front', source: 'live', result: { clean: true } });
  measuring.rescan();
  await film(20);
  expect(locks).toHaveLength(2);
});

test('a lock that nobody wanted, and one that could not be kept, let the camera go on', async () => {
  // The lock is pushed before this is asked: the first sees length 1 and is refused, the second
  // sees 2 and is taken.
  const { film, locks } = setUp(() => locks.length > 1);
  vision.flatten.mockRejectedValueOnce(new Error('no memory'));
  await film(30);
  expect(locks).toHaveLength(2);
});
