import type { AppAction } from './handle';

interface Reducer<State, Handled> {
  (state: State | undefined, action: AppAction): State;
  /** The types of action that it handles. Only the type checker asks: it finds actions that nobody handles. */
  readonly handled?: Handled;
}

/**
 * Makes a slice's reducer of its handlers by type of action. A handler returns a new object for a change, and the one
 * that it was given when nothing changes, so that components which select from the slice don't render again.
 */
export const createReducer =
  <State, Handled extends AppAction['type']>(
    initialState: State,
    handlers: { readonly [Type in Handled]: (state: NoInfer<State>, action: never) => NoInfer<State> },
  ): Reducer<State, Handled> =>
  (state = initialState, action) => {
    const { type } = action;
    return Object.hasOwn(handlers, type) ? handlers[type as Handled](state, action as never) : state;
  };
