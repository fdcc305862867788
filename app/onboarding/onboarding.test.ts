/*
 * Checks how the first run ends, when waiting jobs run, whom it welcomes and which pages it has.
 * Tests load the modules through start(), which forgets what they held in memory but keeps the
 * stored values, so a second call within a test acts as a restart of the app.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@app/testing/keyValue';

const values = keyValueStore();

/** The modules as a start of the app finds them. */
async function start() {
  // Without the reset the imports would return the modules of the previous start, with their
  // state. doMock is not hoisted, so its factory can use the store above, and it has to come
  // before the imports.
  vi.resetModules();
  vi.doMock('@platform/keyValue', () => ({ keyValueStore: () => values }));
  return {
    ...(await import('@app/lib/onboarding/state')),
    ...(await import('@app/lib/onboarding/regionHint')),
  };
}

// A flag or audience left over from one test would decide the outcome of the next.
beforeEach(() => values.keys().forEach(values.remove));

const REPORT = {
  v3ImportPhase: 'failed',
  skippedRegions: [],
  languageStepShown: false,
  downloadStepShown: true,
};

test('it ends once, and the flag that says so is written last', async () => {
  const app = await start();
  const steps: unknown[] = [];
  const dispatch = vi.fn((action) => (steps.push(action.type), action));
  const stored = () => values.getText(app.KEY_ONBOARDING_DONE);
  app.subscribeRegionHint(() => steps.push(['hint', stored()]));
  app.subscribeOnboarding(() => steps.push(['done', stored()]));
  const log = () => {
    steps.push('log');
    // A failing log must not keep the run from ending: the hint and the flag still follow.
    throw new Error('the reports are full');
  };
  app.completeOnboarding(dispatch, { ...REPORT, log });
  app.completeOnboarding(dispatch, { ...REPORT, log });
  // The second call adds nothing. When the hint is announced the flag is still null, so a run cut
  // off at that point does not yet count as done.
  expect(steps).toEqual(['V3_IMPORT_RETRY_SAGA', 'log', ['hint', null], ['done', '1']]);

  const later = await start();
  expect([later.isOnboardingDone(), later.isRegionHintDue()]).toEqual([true, true]);
});

test('jobs wait until the tabs can be reached, and none spoils the next', async () => {
  const app = await start();
  const ran: string[] = [];
  app.afterOnboarding(() => {
    ran.push('first');
    // Handed over while the jobs are already running, so it runs at once, ahead of 'second'.
    app.afterOnboarding(() => ran.push('asked for by the first'));
    throw new Error('the first fails');
  });
  app.afterOnboarding(() => ran.push('second'));
  app.flushAfterOnboarding();
  // The flush came before the end of the run: nothing has run, and the jobs are kept for later.
  expect(ran).toEqual([]);
  app.completeOnboarding((action) => action, REPORT);
  app.flushAfterOnboarding();
  app.flushAfterOnboarding();
  expect(ran).toEqual(['first', 'asked for by the first', 'second']);
});

// Stored settings make an upgrader, but an audience already noted wins: an interrupted first run
// has settings too and must stay 'fresh'. A value that is not known, such as 'all', is passed over
// and the settings decide.
test.each([
  ['a new device', {}, 'fresh'],
  ['a device with settings', { 'persist:root': '{}' }, 'upgrader'],
  ['a first run that was interrupted', { 'persist:root': '{}', 'onboarding.audience': 'fresh' }, 'fresh'],
  ['an audience nobody knows', { 'persist:root': '{}', 'onboarding.audience': 'all' }, 'upgrader'],
])('whom it welcomes on %s', async (_, stored, audience) => {
  for (const [key, value] of Object.entries(stored)) values.set(key, value);
  const app = await start();
  expect(app.ensureOnboardingAudience()).toBe(audience);
  expect(app.getOnboardingAudience()).toBe(audience);
});

test('which pages it has', async () => {
  const { onboardingSteps } = await start();
  expect(
    onboardingSteps({ hasSelectedLanguage: true, audience: 'fresh', notificationsAskable: false }),
  ).toEqual(['OnboardingWelcome', 'OnboardingComingSoon', 'OnboardingDownload']);
  // Null, unlike false above, keeps the notifications page.
  expect(
    onboardingSteps({ hasSelectedLanguage: false, audience: 'upgrader', notificationsAskable: null }),
  ).toEqual([
    'OnboardingLanguage',
    'OnboardingWhatsNew',
    'OnboardingComingSoon',
    'OnboardingNotifications',
    'OnboardingDownload',
  ]);
});
