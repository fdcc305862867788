import { keyValueStore } from '@platform/keyValue';
import type { LiveValue } from './liveValue';

/**
 * A choice of the user, one of a few texts, that is stored on the device. Components follow it with `useLiveValue`. A
 * stored text that is no longer a choice, or can't be read, counts as `fallback`.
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
