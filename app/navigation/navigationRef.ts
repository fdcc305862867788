import { createNavigationContainerRef } from '@react-navigation/core';
import type { RootParams } from './routes';

/** The app's navigation, for code that is no screen. It isn't ready before the first screen stands. */
export const navigationRef = createNavigationContainerRef<RootParams>();
