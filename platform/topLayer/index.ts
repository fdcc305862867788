/**
 * A place above everything on the page, open dialogs too. Taps go through it to what lies below, except where something
 * in it wants them.
 */
import { frontmost } from './dialogs';

export { frontmost };

const LOOK = `position: fixed; inset: 0; width: auto; height: auto; margin: 0; border: 0; padding: 0;
  overflow: visible; color: inherit; background: none; pointer-events: none`;

/** An element that stays above everything else. It moves within the page as dialogs open and close. */
export function createTopLayer(): { element: HTMLElement; remove: () => void } {
  const element = document.createElement('div');
  element.popover = 'manual';
  element.style.cssText = LOOK;

  function rise() {
    frontmost.element.append(element);
    element.showPopover();
  }
  const stop = frontmost.watch(rise);
  rise();
  return {
    element,
    remove() {
      stop();
      element.remove();
    },
  };
}
