import { createNavigationContainerRef } from '@react-navigation/core';
import type { RootParams } from './routes';

/** The app's navigation, for code outside the screens. It isn't ready before the first screen has been drawn. */
export const navigationRef = createNavigationContainerRef<RootParams>();
