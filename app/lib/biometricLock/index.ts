/** The lock over the whole app. What the app's own start and screens need of it; the lock screen is not built yet. */
export { disarmForCapabilityLoss, isBiometricLockArmed, useIsBiometricLockArmed } from './arming';
export { navigateOrHold, runWhenUnlocked, subscribeHeldUrls } from './holds';
export * from './sensors';
export { runColdStartGate, startBiometricSessionWatch } from './session';
export * from './store';
