import { store, type AppState } from './handle';

/** Hands over the selected value whenever it has become another; returns an unsubscribe function. */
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

/** The same, and now. */
export function followState<Value>(
  select: (state: AppState) => Value,
  take: (value: Value) => void,
): () => void {
  take(select(store.getState()));
  return followChanges(select, take);
}
