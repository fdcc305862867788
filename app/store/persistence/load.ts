import { keyValueStore } from '@platform/keyValue';
import { recordErrorOnce } from '@app/utils/logs';
import type { Slices } from '../reducers';
import { STORED_STATE } from './launch';
import { migrate } from './migrate';

export interface Rehydration {
  type: 'persist/REHYDRATE';
  payload: Omit<Slices, 'tempReducer'>;
}

/** Once the store has it, nothing that was stored is missing from it any more. */
export const REHYDRATE = 'persist/REHYDRATE';

export const rehydrate = (): Rehydration => ({ type: REHYDRATE, payload: storedSlices() });

function storedSlices(): Rehydration['payload'] {
  const { tempReducer: _, ...slices } = migrate(read());
  return slices;
}

function read(): unknown {
  // A device that can't hand it over now must end the start, or the next change would overwrite it.
  const text = keyValueStore().getText(STORED_STATE);
  if (text === null) return undefined;
  try {
    return JSON.parse(text);
  } catch (error) {
    recordErrorOnce(new Error('The stored settings are unreadable', { cause: error }));
    return undefined;
  }
}
