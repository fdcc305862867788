import type { CategoryId } from '@formats/cardData';

/** How long the steps of one install took, in milliseconds. */
export interface BootstrapTiming {
  category: CategoryId;
  downloadMs: number;
  /** From the end of the download until nobody else wrote to the catalogue. */
  waitMs: number;
  importMs: number;
  bytes: number;
  /** Who wanted the install. */
  context: string;
}

type Listener = (timing: BootstrapTiming) => void;

const listeners = new Set<{ hear: Listener }>();

/** Returns a function that ends it. */
export function onBootstrapTiming(hear: Listener): () => void {
  const entry = { hear };
  listeners.add(entry);
  return () => void listeners.delete(entry);
}

export function emitBootstrapTiming(timing: BootstrapTiming): void {
  for (const { hear } of [...listeners]) {
    try {
      hear(timing);
    } catch {
      // An error of a listener must not fail the install.
    }
  }
}
