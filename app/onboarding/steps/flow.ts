/**
 * The connection between the pages of the first run and the pager around them. A page that stands alone, as some also
 * do, has no pager: every hook works there too, and mostly does nothing.
 */
import { createContext, useContext, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { GlyphName } from '@app/components/ui/Icon';
import { recordErrorOnce } from '@app/utils/logs';
import type { OnboardingStep } from '@app/lib/onboarding/state';

export interface FlowRequest {
  /** The page that asks. Requests of pages that are no longer on screen are ignored. */
  from: OnboardingStep;
  page: OnboardingStep;
}

/** The action of the button under all pages while the page is on screen. */
export interface StepAction {
  label: string;
  icon?: GlyphName;
  disabled?: boolean;
  onPress: () => void;
}

export interface FlowHost {
  languageStepShown: boolean;
  request(request: FlowRequest): void;
  /** Returns a function that takes away only this very action. */
  setAction(page: OnboardingStep, action: StepAction): () => void;
  /** Whether the page goes on below what is seen of it. */
  setScrollMore(page: OnboardingStep, more: boolean): void;
}

/** The steps of this run, settled when it begins. */
export const OnboardingStepsContext = createContext<readonly OnboardingStep[]>([]);
export const FlowHostContext = createContext<FlowHost | null>(null);
export const FlowPageContext = createContext<{ page: OnboardingStep; current: boolean } | null>(null);

interface FlowHandle {
  push(step: OnboardingStep): void;
  languageStepShown: boolean;
}

/** Null for a page that stands alone. */
export function useOnboardingFlow(): FlowHandle | null {
  const host = useContext(FlowHostContext);
  const place = useContext(FlowPageContext);
  if (!host || !place) return null;
  return {
    push: (page) => host.request({ from: place.page, page }),
    languageStepShown: host.languageStepShown,
  };
}

export const useIsCurrentStep = (): boolean => useContext(FlowPageContext)?.current ?? true;

export function useStepAction({ label, icon, disabled, onPress }: StepAction): void {
  const host = useContext(FlowHostContext);
  const page = useContext(FlowPageContext)?.page;
  const press = useEffectEvent(onPress);
  // Before the page is seen, so that the button never stands there without one.
  useLayoutEffect(() => {
    if (host && page) return host.setAction(page, { label, icon, disabled, onPress: () => press() });
  }, [host, page, label, icon, disabled]);
}

/** Leaves the page once each time it is on screen, however often it is asked to; not at all when that fails. */
export function useLeaveOnce(leave: () => void): () => void {
  const isLeaving = useRef(false);
  const isCurrent = useIsCurrentStep();
  useEffect(() => {
    if (isCurrent) isLeaving.current = false;
  }, [isCurrent]);
  return () => {
    if (isLeaving.current) return;
    isLeaving.current = true;
    try {
      leave();
    } catch (error) {
      isLeaving.current = false;
      recordErrorOnce(error);
    }
  };
}
