import { useEffect } from 'react';
import { App } from '@app/navigation/NavigationStack';
import { useOrientationPolicy } from './orientation';
import { beginStartSteps } from './startSteps';

/** The app's screens, and what lies above them all. */
export function RootNavigation() {
  useOrientationPolicy();
  useEffect(beginStartSteps, []);
  return <App />;
}
