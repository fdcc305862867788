import type { AppAction } from './handle';

/**
 * The handlers of a slice by type of action. A handler returns a new object for a change, and the one that it was given
 * when nothing changes, so that components which select from the slice don't render again.
 */
type Handlers<State> = {
  readonly [Type in AppAction['type']]?: (state: State, action: never) => State;
};

export const createReducer =
  <State>(initialState: State, handlers: Handlers<State>) =>
  (state: State = initialState, action: AppAction): State => {
    const handler = Object.hasOwn(handlers, action.type) ? handlers[action.type] : undefined;
    return handler ? handler(state, action as never) : state;
  };
