/** The lock over the whole app: what the app's start and screens need of it. The shell shows it. */
export {
  disarmForCapabilityLoss,
  isBiometricLockArmed,
  signedInUserId,
  useIsBiometricLockArmed,
} from './arming';
export { navigateOrHold, runWhenUnlocked, subscribeHeldUrls } from './holds';
export * from './sensors';
export { runColdStartGate, startBiometricSessionWatch } from './session';
export * from './store';
