export {
  FlowHostContext,
  FlowPageContext,
  OnboardingStepsContext,
  useIsCurrentStep,
  useLeaveOnce,
  useOnboardingFlow,
  useStepAction,
  type FlowHost,
  type FlowRequest,
  type StepAction,
} from './flow';
export { OnboardingDisc, OnboardingHero, StepTitle } from './pieces';
export { StepPage } from './StepPage';
export { default as onboardingStyles } from './steps.module.css';
