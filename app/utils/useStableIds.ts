import { useState } from 'react';

/** The same list for as long as it holds the same, so that nothing behind it loads or is drawn anew. */
export function useStableIds<Id>(ids: readonly Id[]): readonly Id[] {
  const [held, setHeld] = useState(ids);
  if (ids === held) return held;
  if (ids.length === held.length && ids.every((id, place) => id === held[place])) return held;
  setHeld(ids);
  return ids;
}
