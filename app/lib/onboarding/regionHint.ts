/** Whether the hint that shows where to choose the cards' region is still to come. It comes once. */
import { useSyncExternalStore } from 'react';
import { keyValueStore } from '@platform/keyValue';
import { createSignal } from '@platform/signal';

export const KEY_REGION_HINT = 'onboarding.regionHint';

export interface AnchorRectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Measures the button that the hint points at; null while there is none. */
type MeasureAnchor = (answer: (rectangle: AnchorRectangle | null) => void) => void;

const values = keyValueStore();
const changed = createSignal();

let state = values.getText(KEY_REGION_HINT);
let anchor: MeasureAnchor | null = null;

function become(next: 'due' | 'seen') {
  state = next;
  values.set(KEY_REGION_HINT, next);
  changed.emit();
}

export function markRegionHintDue(): void {
  if (state !== 'due' && state !== 'seen') become('due');
}

export function markRegionHintSeen(): void {
  if (state === 'due') become('seen');
}

export const isRegionHintDue = (): boolean => state === 'due';

export const getRegionHintAnchor = (): MeasureAnchor | null => anchor;

/** Returns a function that clears it and leaves a later anchor alone. */
export function registerRegionHintAnchor(measure: MeasureAnchor): () => void {
  anchor = measure;
  changed.emit();
  return () => {
    if (anchor !== measure) return;
    anchor = null;
    changed.emit();
  };
}

export const subscribeRegionHint = changed.subscribe;

export const useRegionHintDue = () => useSyncExternalStore(subscribeRegionHint, isRegionHintDue);
export const useRegionHintAnchor = () => useSyncExternalStore(subscribeRegionHint, getRegionHintAnchor);
