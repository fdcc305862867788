import { hideSplash } from '@platform/splash';

let tellShown = () => {};
/** Done once the user sees the app's first screen, or that there will be none. */
export const firstScreenShown = new Promise<void>((resolve) => (tellShown = resolve));

/** Called once the first screen stands under the splash, or once there will be none. */
export function hideSplashNow(): void {
  hideSplash();
  tellShown();
}
