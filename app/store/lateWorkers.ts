import type { Middleware } from 'redux';
import type { AppAction } from './handle';

/**
 * Stands in for the workers' middleware until they have loaded, which happens after the first screen, since that needs
 * none of them. Commands dispatched before are queued: no slice handles a command.
 */
export function lateWorkers() {
  const early: AppAction[] = [];
  let handle: ((action: unknown) => unknown) | undefined;
  let take: (workers: Middleware) => void = () => {};

  const middleware: Middleware = (api) => (next) => {
    take = (workers) => (handle = workers(api)(next));
    return (action) => {
      if (handle) return handle(action);
      if (!(action as AppAction).type.endsWith('_SAGA')) return next(action);
      early.push(action as AppAction);
      return action;
    };
  };

  return {
    middleware,
    take: (workers: Middleware) => take(workers),
    /** The queued commands, to be dispatched again once the workers run. */
    early,
  };
}
