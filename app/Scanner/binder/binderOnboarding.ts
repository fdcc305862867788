/** Whether binder mode is still to be explained: until the user has read it, and again when they ask. */
import { keyValueStore } from '@platform/keyValue';
import { liveValue, useLiveValue } from '@app/utils/liveValue';

const BINDER_ONBOARDING_SEEN_KEY = 'binderOnboarding.seen';

const stored = keyValueStore();
const wanted = liveValue<boolean | undefined>(undefined);

const isSeen = () => stored.getBoolean(BINDER_ONBOARDING_SEEN_KEY) === true;

export const useBinderOnboardingWanted = (): boolean => useLiveValue(wanted) ?? !isSeen();

export function dismissBinderOnboarding(): void {
  stored.set(BINDER_ONBOARDING_SEEN_KEY, true);
  wanted.set(false);
}

export const reopenBinderOnboarding = (): void => wanted.set(true);
