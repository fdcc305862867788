import { keyValueStore } from '@platform/keyValue';
import type { LiveValue } from './liveValue';

/**
 * One of a few texts that the user chose, which stays on the device. Everything that shows it follows it with
 * `useLiveValue`. What is stored and is no choice any more counts as `fallback`, as does what can't be read.
 */
export function storedChoice<Choice extends string>(
  key: string,
  isChoice: (value: unknown) => value is Choice,
  fallback: Choice,
): LiveValue<Choice> {
  const read = () => {
    try {
      const stored = keyValueStore().getText(key);
      return isChoice(stored) ? stored : fallback;
    } catch {
      return fallback;
    }
  };
  return {
    get value() {
      return read();
    },
    set(choice) {
      if (isChoice(choice)) keyValueStore().set(key, choice);
    },
    watch: (watcher) => keyValueStore().watch(key, watcher),
  };
}
