import { keyValueStore } from '@platform/keyValue';
import { recordErrorOnce } from '@app/utils/logs';
import type { Slices } from '../reducers';
import { STORED_STATE } from './launch';
import { migrate } from './migrate';

export interface Rehydration {
  type: 'persist/REHYDRATE';
  payload: Omit<Slices, 'tempReducer'>;
}

/** After this action the store holds everything that was stored on the device. */
export const REHYDRATE = 'persist/REHYDRATE';

export const rehydrate = (): Rehydration => ({ type: REHYDRATE, payload: storedSlices() });

function storedSlices(): Rehydration['payload'] {
  const { tempReducer: _, ...slices } = migrate(read());
  return slices;
}

function read(): unknown {
  // An error while reading isn't caught: it has to end the start, or the next change would overwrite the stored state.
  const text = keyValueStore().getText(STORED_STATE);
  if (text === null) return undefined;
  try {
    return JSON.parse(text);
  } catch (error) {
    recordErrorOnce(new Error('The stored settings are unreadable', { cause: error }));
    return undefined;
  }
}
