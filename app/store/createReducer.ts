import type { AppAction } from './handle';

/**
 * What each type of action does to a slice. A handler builds a new record for a change and returns the very one it was
 * given when nothing changes: whoever selects from the store then doesn't render.
 */
export type Handlers<State> = {
  readonly [Type in AppAction['type']]?: (state: State, action: never) => State;
};

export const createReducer =
  <State>(initialState: State, handlers: Handlers<State>) =>
  (state: State = initialState, action: AppAction): State => {
    const handler = Object.hasOwn(handlers, action.type) ? handlers[action.type] : undefined;
    return handler ? handler(state, action as never) : state;
  };
