/** Which buttons at the lower end of bars, sheets and dialogs notices keep clear of. */
import { createSignal } from '@platform/signal';
import { windowSize } from '@platform/windowSize';

const kept = new Set<HTMLElement>();
const moved = createSignal();

export const watchKeptButtons = moved.subscribe;

/** Notices stand above these buttons until the returned function is called. Can be an element's `ref`. */
export function keepNoticesAbove(buttons: HTMLElement | null): () => void {
  if (!buttons) return () => {};
  const observer = new ResizeObserver(() => moved.emit());
  observer.observe(buttons);
  kept.add(buttons);
  return () => {
    observer.disconnect();
    kept.delete(buttons);
    moved.emit();
  };
}

/** A range of heights above the window's lower edge. */
export interface Range {
  readonly from: number;
  readonly to: number;
}

/** Where it stands once everything has come to rest: what slides or grows into place is there already. */
function placeOf(buttons: HTMLElement): Range {
  let top = 0;
  for (let box: Element | null = buttons; box instanceof HTMLElement; box = box.offsetParent)
    top += box.offsetTop;
  for (let box = buttons.parentElement; box; box = box.parentElement) top -= box.scrollTop;
  const to = windowSize.current.height - top;
  return { from: to - buttons.offsetHeight, to };
}

/** The buttons that can be pressed, which those of a closing dialog can't. */
export const findKeptButtons = (): Range[] =>
  [...kept].filter((buttons) => !buttons.closest('[inert]')).map(placeOf);
