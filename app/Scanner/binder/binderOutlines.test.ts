import { beforeEach, expect, test, vi } from 'vitest';
import '@app/testing/browser';
import type { Quad } from '@platform/vision';
import { SCANNER_MODE } from '@app/config/scannerSettings';
import { applyDetectionEvent, type Kept, type ScannerCallbacks } from '../pipeline/events';
import { createBinderOutlines } from './binderOutlines';

beforeEach(() => void vi.useFakeTimers({ now: 0 }));

const pocket = (column: number): Quad => [
  [column * 70, 0],
  [column * 70 + 60, 0],
  [column * 70 + 60, 84],
  [column * 70, 84],
];

test('on a slow phone an outline stays until a second picture lacks its card', async () => {
  const { outlines, update } = createBinderOutlines(
    () => false,
    () => {},
  );
  const callbacks = { updateBinderOutlines: update, updateCanvasPolygons() {}, onDetectionsLost() {} };
  const kept: Kept = {};
  const see = (...columns: number[]) => {
    const seen = columns.length > 0 ? { polygons: columns.map(pocket) } : { lost: true };
    const event = { ...seen, matched: false, gen: 1 };
    applyDetectionEvent(event, callbacks as never as ScannerCallbacks, kept, SCANNER_MODE.binder, Date.now());
  };
  const drawn = () => outlines.filter(({ strokeColor }) => strokeColor.value !== 'transparent').length;

  const counts: number[] = [];
  for (const columns of [[0, 1, 2], [0, 1], [0, 1, 2], [0, 1], [0, 1], [], []]) {
    see(...columns);
    counts.push(drawn());
    // As long as the next picture is being looked at.
    await vi.advanceTimersByTimeAsync(800);
    counts.push(drawn());
  }
  expect(counts).toEqual([3, 3, 3, 3, 3, 3, 3, 3, 2, 2, 2, 2, 0, 0]);
});
