import { store, type AppState } from './handle';

/** Calls `take` with the selected value whenever that changes; returns an unsubscribe function. */
export function followChanges<Value>(
  select: (state: AppState) => Value,
  take: (value: Value) => void,
): () => void {
  let known = select(store.getState());
  return store.subscribe(() => {
    const value = select(store.getState());
    if (Object.is(value, known)) return;
    known = value;
    take(value);
  });
}

/** Like `followChanges`, but also calls `take` at once with the current value. */
export function followState<Value>(
  select: (state: AppState) => Value,
  take: (value: Value) => void,
): () => void {
  take(select(store.getState()));
  return followChanges(select, take);
}
