import type { ReactNode } from 'react';

/** A screen's options for the header that its navigator draws. */
export interface HeaderOptions {
  /** False: the screen draws its own header, or has none. */
  headerShown?: boolean;
  title?: string;
  /** Stands in place of the title's text. */
  headerTitle?: () => ReactNode;
  headerLeft?: () => ReactNode;
  headerRight?: () => ReactNode;
  headerStyle?: { backgroundColor?: string };
  headerShadowVisible?: boolean;
}

export const headerLeft = (render: () => ReactNode): HeaderOptions => ({ headerLeft: render });
export const headerRight = (render: () => ReactNode): HeaderOptions => ({ headerRight: render });
