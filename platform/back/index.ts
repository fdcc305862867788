/** The back button or gesture, from wherever it comes: the browser, the Escape key, the drawn phone. */
import { device } from '@platform/device';

type Handler = () => boolean;

interface Entry {
  handler: Handler;
  place: number;
}

// A browser's back button can only be heard by going back in the page's own history, so the page lays steps there.
// Browsers skip steps that were made without a touch or key press, hence at a touch, and enough of them at once for
// backing out of many screens without touching anything in between.
const STEPS = 12;

/** Sorted by place, the lowest first. */
const entries: Entry[] = [];
let highest = 0;

const press = () => entries.toReversed().some(({ handler }) => handler());

const stepsHere = (): number => history.state?.backSteps ?? 0;

// A reload keeps the history, and with it the steps that were laid.
let steps = stepsHere();
let leaving = false;

function laySteps() {
  if (entries.length === 0 || !navigator.userActivation.isActive) return;
  while (steps < STEPS) history.pushState({ backSteps: ++steps }, '');
}

// In two moves: where no page stands before this one, going further back than there is does nothing at all, and the
// steps left over would swallow the presses that should leave the app.
function leave() {
  leaving = steps > 0;
  history.go(-(steps || 1));
}

addEventListener('pointerup', laySteps);
addEventListener('keydown', (event) => {
  if (event.key !== 'Escape') laySteps();
  else if (!event.defaultPrevented && !event.isComposing && press()) event.preventDefault();
});
addEventListener('popstate', () => {
  const before = steps;
  steps = stepsHere();
  if (leaving) leave();
  else if (steps < before && !press()) leave();
});
device.on('back', press);

const newPlace = () => ++highest;

export const back = {
  /** A place above all that were given out before, for a handler that comes and goes but keeps its turn. */
  newPlace,

  /**
   * The handler with the highest place is asked first, which is the newest unless it says otherwise. One that returns
   * true has used the press; otherwise the next is asked, and when none is left, the press leaves the app. Returns a
   * function that ends it.
   */
  on(handler: Handler, place = newPlace()): () => void {
    const entry: Entry = { handler, place };
    const above = entries.findIndex((other) => other.place > place);
    entries.splice(above < 0 ? entries.length : above, 0, entry);
    return () => {
      const index = entries.indexOf(entry);
      if (index >= 0) entries.splice(index, 1);
    };
  },
};
