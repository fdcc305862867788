/** Speaks to people who use a screen reader, about things that others see happen. */
import { frontmost } from '@platform/topLayer';

/** A reader misses what a region holds from the moment it appears. */
const REGION_SETTLES = 100;

/** Long enough to be read, short enough that nobody finds old messages while exploring the page. */
const MESSAGE_STAYS = 10_000;

const HIDDEN = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%);white-space:nowrap';

type Urgency = 'polite' | 'assertive';

interface Region {
  element: HTMLElement;
  /** When it came to where it is. */
  since: number;
}

const regions: Partial<Record<Urgency, Region>> = {};

function createRegion(urgency: Urgency): Region {
  const element = document.createElement('div');
  element.ariaLive = urgency;
  element.style.cssText = HIDDEN;
  return { element, since: 0 };
}

/** Waits for the reader's current sentence, or breaks into it when the message can't wait. */
export function announce(text: string, urgency: Urgency = 'polite'): void {
  const region = (regions[urgency] ??= createRegion(urgency));
  const { element } = region;
  const speak = () => {
    // An open dialog silences everything outside it.
    const place = frontmost.element;
    if (element.parentElement !== place) {
      place.append(element);
      region.since = performance.now();
    }
    const isSettled = performance.now() - region.since >= REGION_SETTLES;
    if (!isSettled) return void setTimeout(speak, REGION_SETTLES);
    // A new element each time: the same words twice are two messages.
    const message = document.createElement('p');
    message.textContent = text;
    element.append(message);
    setTimeout(() => message.remove(), MESSAGE_STAYS);
  };
  // The dialog that the message comes from may be about to close.
  setTimeout(speak, REGION_SETTLES);
}
