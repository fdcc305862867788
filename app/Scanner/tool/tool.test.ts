/*
 * Drives the match pipeline and the scanner's outline on a fake clock, so that delays are tested
 * to the millisecond. Each test gets a clock at 0 from the outer `beforeEach`, which runs before
 * the inner one makes the outline. Stub callbacks write what happens into `seen` or `moves`, and
 * the assertions read these logs and the stroke colour.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import '@app/testing/browser';
import type { Quad } from '@platform/vision';
import { liveValue } from '@app/utils/liveValue';
import type { MatchGroup } from '@app/lib/scanList';
import { createMatchPipeline } from './matchPipeline';
import { createScannerOutline, type ScannerOutline } from './scannerOutline';

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
/**
 * The async form also lets promise callbacks run between timers, which the pipeline's loads need
 * to go on.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

test('batches are added in the order in which they came, whichever is loaded first', async () => {
  const run = createMatchPipeline();
  const seen: string[] = [];
  const add = (id: string, takes: number, isCurrent = true) =>
    run([[{ id }] as MatchGroup], {
      ensure: ([first]) =>
        new Promise((resolve, reject) =>
          setTimeout(first === 'broken' ? reject : resolve, takes, new Error('unreadable')),
        ),
      isCurrent: () => isCurrent,
      onAccept: () => seen.push(id),
      onStale: () => seen.push(`${id} stale`),
      onError: (error) => seen.push((error as Error).message),
    });
  void add('slow', 100);
  void add('broken', 20);
  void add('late', 10, false);
  void add('quick', 0);
  // At 99 ms the other three loads have ended, yet they wait behind `slow`; at 100 ms all four are
  // told in order, the failed one in its place.
  await wait(99);
  expect(seen).toEqual([]);
  await wait(1);
  expect(seen).toEqual(['slow', 'unreadable', 'late stale', 'quick']);
});

describe('the outline', () => {
  const at = (x: number): Quad => [
    [x, 0],
    [x + 60, 0],
    [x + 60, 80],
    [x, 80],
  ];
  let moves: string[];
  let outline: ScannerOutline;
  const strokeColor = liveValue('');
  const last = () => [moves.at(-1), strokeColor.value];

  beforeEach(() => {
    moves = [];
    outline = createScannerOutline(
      {
        strokeColor,
        follow: ([[x]], { animate }) => moves.push(`${animate ? 'glides' : 'jumps'} to ${x}`),
        goHome: () => moves.push('home'),
      },
      () => true,
    );
  });

  test('stays on the card, and goes home 2 seconds after it was seen last', async () => {
    // Shifts count from the position last drawn: 10.8 is 0.8 from 10 and is skipped, 11.2 is 1.2
    // away and is followed.
    for (const x of [10, 10.8, 11.2]) outline.updatePolygons([at(x)]);
    expect(moves).toEqual(['glides to 10', 'glides to 11.2']);
    await wait(1999);
    // Too small a shift to move the outline, but it starts the 2 seconds anew.
    outline.updatePolygons([at(11)]);
    await wait(1999);
    expect(last()).toEqual(['glides to 11.2', '#FFC107']);
    await wait(1);
    expect(last()).toEqual(['home', 'rgba(255, 255, 255, 0.9)']);
  });

  test('one picture without a match leaves its colour, two take it', () => {
    outline.updatePolygons([at(10)]);
    // Only two misses in a row change the colour; the match between them starts the count again.
    const colours = [true, false, true, false, false].map((matched) => {
      outline.setMatchStatus(matched);
      return strokeColor.value;
    });
    expect(colours).toEqual(['lime', 'lime', 'lime', 'lime', '#FFC107']);
  });

  test('shows what a press has found for a second', async () => {
    outline.showResult({ status: 'nomatch', polygon: at(30) });
    expect(last()).toEqual(['jumps to 30', '#FFC107']);
    await wait(1000);
    expect(last()[0]).toBe('home');
    outline.updatePolygons([at(10)]);
    outline.showResult({ status: 'matched', polygon: at(50), keepPosition: true });
    expect(last()).toEqual(['glides to 10', 'lime']);
    // Seen again during the second, so the outline stays when it ends and just loses the match
    // colour.
    outline.updatePolygons([at(10)]);
    await wait(1000);
    expect(last()).toEqual(['glides to 10', '#FFC107']);
  });

  test('called home, it listens to nothing for half a second', async () => {
    outline.resetToViewfinder();
    outline.updatePolygons([at(10)]);
    expect(last()[0]).toBe('home');
    await wait(500);
    outline.updatePolygons([at(10)]);
    expect(last()[0]).toBe('glides to 10');
  });
});
