import { useEffect } from 'react';
import { useOrientationPolicy } from './orientation';
import { hideSplashNow } from './splash';
import { beginStartSteps } from './startSteps';

/** The app's screens, and what lies above them all. */
export function RootNavigation() {
  useOrientationPolicy();
  useEffect(beginStartSteps, []);
  useEffect(hideSplashNow, []);
  return (
    <main>
      <h1>Varnelle</h1>
    </main>
  );
}
