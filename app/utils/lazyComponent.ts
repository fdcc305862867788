import { lazy, type ComponentType } from 'react';
import { retrying } from './retrying';

/**
 * React's `lazy` with retries: the script is fetched again until it arrives. For components without an error message of
 * their own, since a failed script would take the whole app down.
 */
export const lazyComponent = <Props>(load: () => Promise<{ default: ComponentType<Props> }>) =>
  lazy(() => retrying(load));
