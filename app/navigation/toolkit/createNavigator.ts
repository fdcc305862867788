import type { ComponentType } from 'react';
import { createNavigatorFactory, type RouteProp, type ParamListBase } from '@react-navigation/core';

interface ScreenProps<Options> {
  name: string;
  component: ComponentType;
  options?: Options | ((screen: { route: RouteProp<ParamListBase> }) => Options);
}

export interface NavigatorProps {
  initialRouteName?: string;
  /** `Screen` elements. */
  children: React.ReactNode;
}

interface Navigator<Options> {
  Navigator: ComponentType<NavigatorProps>;
  Screen: ComponentType<ScreenProps<Options>>;
}

/** The library can describe navigators in many ways; this types the one that the app uses. */
export const createNavigator = <Options>(view: ComponentType<NavigatorProps>): Navigator<Options> =>
  createNavigatorFactory(view)();
