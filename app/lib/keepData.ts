/**
 * Asks the browser to keep what is stored here, once there is something that the user would miss. Most browsers decide
 * by themselves, and may think better of it later: those are asked at every start. One that asks the user instead is
 * bothered once.
 */
import { askToKeepData } from '@platform/ownership';
import { keyValueStore } from '@platform/keyValue';
import { loadList, watchList } from '@app/lib/centering/storage';
import { getOwnedMap, subscribeUserData } from '@app/lib/userData/changes';
import { recordErrorOnce } from '@app/utils/logs';

const KEY_DECIDER = 'storage.decider';

const values = keyValueStore();

const hasSomething = () => getOwnedMap().size > 0 || loadList().length > 0;

/** Asks now, if the browser is known to answer by itself, or else after the next change. */
export function startKeepingData(): () => void {
  const decider = values.getText(KEY_DECIDER);
  if (decider === 'user') return () => {};
  const ask = () => {
    if (!hasSomething()) return;
    stop();
    askToKeepData().then((by) => values.set(KEY_DECIDER, by), recordErrorOnce);
  };
  const stops = [subscribeUserData(ask), watchList(ask)];
  const stop = () => stops.forEach((end) => end());
  if (decider === 'browser') ask();
  return stop;
}
