/*
 * Runs the pager's state functions through slides, queued requests and steps back without
 * rendering anything. Ids and tokens come from one counter, of which a step forward takes two
 * numbers and a step back one, so the tests can name them outright. Where nothing may happen they
 * compare with toBe, since the very same object has to come back.
 */
import { expect, test } from 'vitest';
import { back, currentEntry, forward, initialFlow, mountedEntries, settle } from './flowState';

const toComingSoon = { from: 'OnboardingWelcome', page: 'OnboardingComingSoon' } as const;
const toDownload = { from: 'OnboardingComingSoon', page: 'OnboardingDownload' } as const;

test('a page that is asked for during a slide comes right after it', () => {
  const sliding = forward(initialFlow('OnboardingWelcome'), toComingSoon);
  expect(sliding).toMatchObject({ motion: { token: 2 }, nextId: 3 });
  const queued = forward(sliding, toDownload);
  expect(currentEntry(queued).page).toBe('OnboardingComingSoon');
  // Ending slide 2 starts the queued one at once: its entry takes 3, its token 4.
  const next = settle(queued, 2);
  expect(currentEntry(next)).toEqual({ id: 3, page: 'OnboardingDownload', slot: 2 });
  expect(next).toMatchObject({ motion: { token: 4 }, nextId: 5 });
  expect(next.queued).toBeUndefined();
});

test('what comes too late, too early or twice changes nothing', () => {
  const first = initialFlow('OnboardingWelcome');
  expect(back(first)).toBe(first);
  expect(forward(first, toDownload)).toBe(first);
  const sliding = forward(first, toComingSoon);
  expect(back(sliding)).toBe(sliding);
  // The second tap of two.
  expect(forward(sliding, toComingSoon)).toBe(sliding);
  // 1 is the id of the new entry; the slide's token is 2.
  expect(settle(sliding, 1)).toBe(sliding);
  const queued = forward(sliding, toDownload);
  expect(forward(queued, toDownload)).toBe(queued);
});

test('a step back keeps the page that leaves until it is gone, and begins it anew afterwards', () => {
  const second = settle(forward(initialFlow('OnboardingWelcome'), toComingSoon), 2);
  const third = settle(forward(second, toDownload), 4);
  const leaving = back(third);
  // The history is down to 0 and 1; 3 is mounted merely as the page that leaves.
  expect(mountedEntries(leaving).map(({ id }) => id)).toEqual([0, 1, 3]);
  const settled = settle(leaving, leaving.motion!.token);
  expect(mountedEntries(settled).map(({ id }) => id)).toEqual([0, 1]);
  // The step back took 5 as its token, so the new entry gets 6 and not 3 again.
  expect(currentEntry(forward(settled, toDownload)).id).toBeGreaterThan(3);
});
