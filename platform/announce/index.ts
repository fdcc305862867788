/** Announces events to users of a screen reader, through live regions. */
import { frontmost } from '@platform/topLayer';

/** Milliseconds that a new live region needs before screen readers notice its changes. */
const REGION_SETTLES = 100;

/** Long enough to be read, short enough that nobody finds old messages while exploring the page. */
const MESSAGE_STAYS = 10_000;

const HIDDEN = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%);white-space:nowrap';

type Urgency = 'polite' | 'assertive';

interface Region {
  element: HTMLElement;
  /** When the region was moved to its present place. */
  since: number;
}

const regions: Partial<Record<Urgency, Region>> = {};

function createRegion(urgency: Urgency): Region {
  const element = document.createElement('div');
  element.ariaLive = urgency;
  element.style.cssText = HIDDEN;
  return { element, since: 0 };
}

/** Announces a text: after the screen reader's current sentence, or at once if it is urgent ("assertive"). */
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
