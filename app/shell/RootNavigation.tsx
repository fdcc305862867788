import { useEffect } from 'react';
import '@app/theme';
import { App } from '@app/shell/NavigationStack';
import { GlobalDialog } from './GlobalDialog';
import { LatePrompts } from './LatePrompts';
import { BiometricLockOverlay } from './lock';
import { NoticeLayer } from './notices';
import { useOrientationPolicy } from './orientation';
import { beginStartSteps } from './startSteps';

/** The app's screens, and above them what any of them may show. */
export function RootNavigation() {
  useOrientationPolicy();
  useEffect(beginStartSteps, []);
  return (
    <>
      {/* Before the screens, so that keys and readers come to a hint first. */}
      <LatePrompts />
      <App />
      <GlobalDialog />
      <NoticeLayer />
      <BiometricLockOverlay />
    </>
  );
}
