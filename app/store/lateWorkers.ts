import type { Middleware } from 'redux';
import type { AppAction } from './handle';

/**
 * The place of the workers among the store's middleware. They come after the first screen, which needs none of them;
 * a command given before waits for them, since no slice knows any command.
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
    /** To be carried out now. */
    early,
  };
}
