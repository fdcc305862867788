import { addTiming, emptyTiming, track } from '@app/lib/toolTelemetry';

const TELL_EVERY_MS = 5000;

/** How many pictures are looked at and how long each takes, told every few seconds. */
export function frameCounters() {
  let [toldAt, frames, infer] = [0, 0, emptyTiming()];
  return {
    add(milliseconds: number) {
      frames++;
      addTiming(infer, milliseconds);
      if (Date.now() - toldAt <= TELL_EVERY_MS) return;
      // Finding and matching are one step in the worker.
      track({ k: 'frames', delta: { frames, infer, match: emptyTiming() } });
      [toldAt, frames, infer] = [Date.now(), 0, emptyTiming()];
    },
  };
}
