/** The state of the measuring as the screen shows it, which several modules of the session change. */
import type { Hint } from '@app/lib/centering/liveFeedback';
import { liveValue } from '@app/utils/liveValue';

interface Feedback {
  readonly hint: Hint | null;
  readonly isHolding: boolean;
  readonly isPhotoRunning: boolean;
  readonly isArmed: boolean;
  /** No card is in view, and the time for one runs. */
  readonly countsDown: boolean;
  readonly shakes: number;
}

const NOTHING: Feedback = {
  hint: null,
  isHolding: false,
  isPhotoRunning: false,
  isArmed: false,
  countsDown: false,
  shakes: 0,
};

export type FeedbackState = ReturnType<typeof createFeedback>;

export function createFeedback() {
  const feedback = liveValue(NOTHING);
  return {
    get value() {
      return feedback.value;
    },
    watch: feedback.watch,
    /** Renders nothing where nothing is new, as with most pictures of the camera. */
    change(changes: Partial<Feedback>) {
      const known = feedback.value;
      const isNews = Object.entries(changes).some(([name, value]) => known[name as keyof Feedback] !== value);
      if (isNews) feedback.set({ ...known, ...changes });
    },
  };
}
