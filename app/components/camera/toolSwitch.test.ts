/*
 * Runs the tool switcher against a small fake host on a fake clock that starts at 0. The host's
 * `commit` writes `tool`, which `getTool` reads back, and each exchange of the model is noted with
 * its time, so the tests can tell when and how often it happened.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createToolSwitcher, type ToolSwitcher } from './toolSwitch';

type ToolName = 'scanner' | 'centering';

let tool: ToolName;
let busyUntil: number;
let swapped: [tool: ToolName, at: number][];
let nested: boolean | undefined;
let switcher: ToolSwitcher<ToolName>;

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  [tool, busyUntil, swapped, nested] = ['scanner', 0, [], undefined];
  switcher = createToolSwitcher<ToolName>({
    getTool: () => tool,
    isAllowed: () => true,
    setActiveToolSync() {},
    getRegistration: () => ({
      frameInFlight: () => Date.now() < busyUntil,
      // Calls back into the switcher in the middle of a switch, which must be refused.
      onDeactivate: () => void (nested = switcher.switchTool('scanner')),
    }),
    commit: (next) => (tool = next),
    resetBatterySaverTimer() {},
    swapModel: (next) => swapped.push([next, Date.now()]),
  });
});

// The poll runs every 16 ms, so a frame that ends at 40 is noticed at 48.
test.each([
  ['at once without a frame', 0, 0],
  ['once the frame in flight is done', 40, 48],
  ['after 2 seconds when it never ends', Infinity, 2000],
])('the model is exchanged %s', (_, until, at) => {
  busyUntil = until;
  expect(switcher.switchTool('centering')).toBe(true);
  vi.advanceTimersByTime(5000);
  expect(swapped).toEqual([['centering', at]]);
  expect(nested).toBe(false);
});

test('there and back before the frame is done exchanges the model once', () => {
  busyUntil = 100;
  switcher.switchTool('centering');
  vi.advanceTimersByTime(20);
  expect(switcher.switchTool('centering')).toBe(false);
  // Starting a new drain clears the old one's timer, so the exchange for 'centering' never comes.
  switcher.switchTool('scanner');
  vi.advanceTimersByTime(5000);
  expect(swapped.map(([name]) => name)).toEqual(['scanner']);
  switcher.dispose();
  expect(switcher.switchTool('centering')).toBe(false);
});
