/** The back button or gesture, from wherever it comes: the browser, the Escape key, the drawn phone. */
import { device } from '@platform/device';

type Handler = () => boolean;

interface Entry {
  handler: Handler;
  place: number;
}

// A page only hears the browser's back button as a step back in its own history, so this module pushes history entries
// ("steps") for it to use up. Browsers skip entries that were pushed without a touch or key press, so they are pushed
// at a touch, and enough of them at once to leave many screens without touching anything in between.
const STEPS = 12;

/** Sorted by place, the lowest first. */
const entries: Entry[] = [];
let highest = 0;

const press = () => entries.toReversed().some(({ handler }) => handler());

const stepsHere = (): number => history.state?.backSteps ?? 0;

// A reload keeps the history, and with it the steps that were pushed before.
let steps = stepsHere();
let leaving = false;

function pushSteps() {
  if (entries.length === 0 || !navigator.userActivation.isActive) return;
  while (steps < STEPS) history.pushState({ backSteps: ++steps }, '');
}

// Leaves the app in two moves: first back over the remaining steps, then one further. Going back by more entries than
// the history has does nothing at all, which would happen where no page stands before this one, and the remaining steps
// would then swallow the presses that should leave the app.
function leave() {
  leaving = steps > 0;
  history.go(-(steps || 1));
}

addEventListener('pointerup', pushSteps);
addEventListener('keydown', (event) => {
  if (event.key !== 'Escape') pushSteps();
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
