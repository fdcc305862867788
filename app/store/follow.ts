import { store, type AppState } from './handle';

/** Hands over the selected value now and whenever it has become another; returns the way out. */
export function followState<Value>(
  select: (state: AppState) => Value,
  take: (value: Value) => void,
): () => void {
  let known = select(store.getState());
  take(known);
  return store.subscribe(() => {
    const value = select(store.getState());
    if (Object.is(value, known)) return;
    known = value;
    take(value);
  });
}
