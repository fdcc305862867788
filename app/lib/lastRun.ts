/** How the app's last run ended. */
import { keyValueStore } from '@platform/keyValue';

const CRASHED_KEY = 'app.hasCrashed';

const values = keyValueStore();
let hasCrashed: boolean | undefined;

/** An error has taken every screen away. */
export const noteCrash = (): void => values.set(CRASHED_KEY, true);

export function crashedLastRun(): boolean {
  if (hasCrashed === undefined) {
    hasCrashed = values.has(CRASHED_KEY);
    values.remove(CRASHED_KEY);
  }
  return hasCrashed;
}
