/** Whether the app's first run is behind the user, and what has to wait until it is. */
import { useSyncExternalStore } from 'react';
import { keyValueStore } from '@platform/keyValue';
import { retryV3Import } from '@app/actions/tempActions';
import { ANNOUNCEMENTS, markAnnouncementRead } from '@app/lib/announcements';
import type { AppStore } from '@app/store/handle';
import { hadPersistedStateAtLaunch } from '@app/store/persistence/launch';
import type { OnboardingReport } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { createSignal } from '@platform/signal';
import { markRegionHintDue } from './regionHint';

export const KEY_ONBOARDING_DONE = 'onboarding.v4Done';
export const KEY_ONBOARDING_AUDIENCE = 'onboarding.audience';

/** "upgrader": an earlier version had been used on this device. */
export type OnboardingAudience = 'fresh' | 'upgrader';

export type OnboardingStep =
  | 'OnboardingLanguage'
  | 'OnboardingWelcome'
  | 'OnboardingWhatsNew'
  | 'OnboardingComingSoon'
  | 'OnboardingNotifications'
  | 'OnboardingDownload';

export interface CompletionReport extends Omit<OnboardingReport, 'audience'> {
  v3ImportPhase: string;
  log?: (report: OnboardingReport) => void;
}

const values = keyValueStore();
const changed = createSignal();

let done = values.getText(KEY_ONBOARDING_DONE) === '1';
let up = false;
let waiting: (() => void)[] = [];

export const isOnboardingDone = (): boolean => done;

export const subscribeOnboarding = changed.subscribe;

export const useOnboardingDone = () => useSyncExternalStore(subscribeOnboarding, isOnboardingDone);

/** The tabs can be reached. */
export const isAppUp = (): boolean => up;

/** Decided and stored once, so that an interrupted onboarding is the same when it begins again. */
export function ensureOnboardingAudience(): OnboardingAudience {
  const stored = values.getText(KEY_ONBOARDING_AUDIENCE);
  if (stored === 'upgrader' || stored === 'fresh') return stored;
  const audience = hadPersistedStateAtLaunch() ? 'upgrader' : 'fresh';
  values.set(KEY_ONBOARDING_AUDIENCE, audience);
  return audience;
}

export const getOnboardingAudience = (): OnboardingAudience =>
  values.getText(KEY_ONBOARDING_AUDIENCE) === 'upgrader' ? 'upgrader' : 'fresh';

/** The flag comes last: a completion that is interrupted begins again at the next start. */
export function completeOnboarding(dispatch: AppStore['dispatch'], report: CompletionReport): void {
  if (done) return;
  const { v3ImportPhase, log, ...facts } = report;
  if (v3ImportPhase === 'failed') dispatch(retryV3Import());
  for (const { id } of ANNOUNCEMENTS) markAnnouncementRead(id);
  try {
    log?.({ audience: getOnboardingAudience(), ...facts });
  } catch (error) {
    recordErrorOnce(error);
  }
  markRegionHintDue();
  values.set(KEY_ONBOARDING_DONE, '1');
  done = true;
  changed.emit();
}

/** Runs the job once the tabs can be reached. */
export function afterOnboarding(job: () => void): void {
  if (up) run(job);
  else waiting.push(job);
}

export function flushAfterOnboarding(): void {
  if (!done) return;
  up = true;
  const jobs = waiting;
  waiting = [];
  jobs.forEach(run);
}

function run(job: () => void) {
  try {
    job();
  } catch (error) {
    recordErrorOnce(error);
  }
}

export const featuresStep = (audience: OnboardingAudience): OnboardingStep =>
  audience === 'upgrader' ? 'OnboardingWhatsNew' : 'OnboardingWelcome';

export function onboardingSteps({
  hasSelectedLanguage,
  audience,
  notificationsAskable,
}: {
  hasSelectedLanguage: boolean;
  audience: OnboardingAudience;
  /** Null while nobody knows. */
  notificationsAskable: boolean | null;
}): OnboardingStep[] {
  return [
    ...(hasSelectedLanguage ? [] : (['OnboardingLanguage'] as const)),
    featuresStep(audience),
    'OnboardingComingSoon',
    ...(notificationsAskable === false ? [] : (['OnboardingNotifications'] as const)),
    'OnboardingDownload',
  ];
}
