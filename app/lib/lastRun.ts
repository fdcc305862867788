/** Remembers whether the app's last run crashed. */
import { keyValueStore } from '@platform/keyValue';

const CRASHED_KEY = 'app.hasCrashed';

const values = keyValueStore();
let hasCrashed: boolean | undefined;

/** To be called when an error has removed every screen. */
export const noteCrash = (): void => values.set(CRASHED_KEY, true);

export function crashedLastRun(): boolean {
  if (hasCrashed === undefined) {
    hasCrashed = values.has(CRASHED_KEY);
    values.remove(CRASHED_KEY);
  }
  return hasCrashed;
}
