/**
 * A place above everything on the page, open dialogs too. Taps go through it to what lies below, except where something
 * in it wants them.
 */
import { frontmost } from './dialogs';

export { frontmost };

const LOOK = `position: fixed; inset: 0; width: auto; height: auto; margin: 0; border: 0; padding: 0;
  overflow: visible; color: inherit; background: none; pointer-events: none`;

interface TopLayer {
  element: HTMLElement;
  /** Puts the element right behind the focused one in the tab order, wherever that stands in the page. */
  followFocus(): void;
  remove(): void;
}

/** An element that stays above everything else. It moves within the page as dialogs open and close. */
export function createTopLayer(): TopLayer {
  const element = document.createElement('div');
  element.popover = 'manual';
  element.style.cssText = LOOK;

  let source: HTMLElement | undefined;

  function rise() {
    frontmost.element.append(element);
    element.showPopover({ source });
  }
  const stop = frontmost.watch(rise);
  rise();
  return {
    element,
    followFocus() {
      const { activeElement } = document;
      source = activeElement instanceof HTMLElement ? activeElement : undefined;
      rise();
    },
    remove() {
      stop();
      element.remove();
    },
  };
}
