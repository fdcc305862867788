import type { Middleware } from 'redux';
import type { AppAction } from './handle';

/**
 * The workers come after the first screen, which needs none of them. A command given before they are there waits for
 * them: no slice knows any command.
 */
export function earlyCommands() {
  let early: AppAction[] | undefined = [];
  const hold: Middleware = () => (next) => (action) => {
    if (!early || !(action as AppAction).type.endsWith('_SAGA')) return next(action);
    early.push(action as AppAction);
    return action;
  };
  return {
    hold,
    /** From now on commands pass. Returns those that have waited. */
    release() {
      const waiting = early ?? [];
      early = undefined;
      return waiting;
    },
  };
}
