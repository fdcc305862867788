/** Called once the first screen stands under the splash, or once there will be none. */
export { hideSplash as hideSplashNow } from '@platform/splash';
