/** Speaks to people who use a screen reader, about things that others see happen. */

/** A reader misses what a region holds from the moment it appears. */
const REGION_SETTLES = 100;

/** Long enough to be read, short enough that nobody finds old messages while exploring the page. */
const MESSAGE_STAYS = 10_000;

const HIDDEN = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%);white-space:nowrap';

type Urgency = 'polite' | 'assertive';

const regions: Partial<Record<Urgency, HTMLElement>> = {};

function createRegion(urgency: Urgency): HTMLElement {
  const region = document.createElement('div');
  region.ariaLive = urgency;
  region.style.cssText = HIDDEN;
  return region;
}

/** An open dialog silences everything outside it. */
const findPlace = () => [...document.querySelectorAll('dialog:modal')].at(-1) ?? document.body;

/** Waits for the reader's current sentence, or breaks into it when the message can't wait. */
export function announce(text: string, urgency: Urgency = 'polite'): void {
  const region = (regions[urgency] ??= createRegion(urgency));
  const speak = () => {
    const place = findPlace();
    if (region.parentElement !== place) {
      place.append(region);
      setTimeout(speak, REGION_SETTLES);
      return;
    }
    // A new element each time: the same words twice are two messages.
    const message = document.createElement('p');
    message.textContent = text;
    region.append(message);
    setTimeout(() => message.remove(), MESSAGE_STAYS);
  };
  // The dialog that the message comes from may be about to close.
  setTimeout(speak, REGION_SETTLES);
}
