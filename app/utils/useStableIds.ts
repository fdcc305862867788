import { useState } from 'react';

/**
 * Returns the same array for as long as its ids are the same, so that nothing that depends on it loads or renders anew.
 */
export function useStableIds<Id>(ids: readonly Id[]): readonly Id[] {
  const [held, setHeld] = useState(ids);
  if (ids === held) return held;
  if (ids.length === held.length && ids.every((id, place) => id === held[place])) return held;
  setHeld(ids);
  return ids;
}
