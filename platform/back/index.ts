/** The back button or gesture, from wherever it comes: the browser, the Escape key, the drawn phone. */
import { device } from '@platform/device';

type Handler = () => boolean;

// A browser's back button can only be heard by going back in the page's own history, so the page lays steps there.
// Browsers skip steps that were made without a touch or key press, hence at a touch, and enough of them at once for
// backing out of many screens without touching anything in between.
const STEPS = 12;

const handlers: Handler[] = [];

const press = () => handlers.toReversed().some((handler) => handler());

const stepsHere = (): number => history.state?.backSteps ?? 0;

// A reload keeps the history, and with it the steps that were laid.
let steps = stepsHere();
let leaving = false;

function laySteps() {
  if (handlers.length === 0 || !navigator.userActivation.isActive) return;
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

export const back = {
  /**
   * The newest handler is asked first. One that returns true has used the press; otherwise the next is asked, and
   * when none is left, the press leaves the app. Returns a function that ends it.
   */
  on(handler: Handler): () => void {
    // Wrapped, so that a handler added twice can leave once.
    const entry = () => handler();
    handlers.push(entry);
    return () => {
      const index = handlers.indexOf(entry);
      if (index >= 0) handlers.splice(index, 1);
    };
  },
};
