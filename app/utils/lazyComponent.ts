import { lazy, type ComponentType } from 'react';
import { retrying } from './retrying';

/**
 * React's `lazy` for whatever has no word of its own for a script that doesn't arrive: it is fetched again until it does.
 * Without that, the failure would take the whole app down.
 */
export const lazyComponent = <Props>(load: () => Promise<{ default: ComponentType<Props> }>) =>
  lazy(() => retrying(load));
