// What keeps the app from starting, in the user's words. English, since no other language is loaded yet.
import { StorageBusyError, StorageFullError, StorageRefusedError } from '@platform/storage';

export const OPEN_ELSEWHERE = 'Varnelle is open in another tab.';

export function sentenceFor(error: unknown): string {
  if (error instanceof StorageRefusedError) {
    return "This browser doesn't let Varnelle store your collection. Private windows and addresses without HTTPS can't.";
  }
  if (error instanceof StorageFullError) {
    return 'This device is full. Make some room, and Varnelle can start again.';
  }
  if (error instanceof StorageBusyError) {
    return 'Your collection is still in use by a page that is closing.';
  }
  return 'Something went wrong while Varnelle was starting.';
}
