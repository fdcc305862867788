import { StorageBusyError, StorageFullError, StorageRefusedError } from '@platform/storage';

/** The browser's names for what went wrong say little; anything that isn't about storage stays as it is. */
export function asStorageError(error: unknown): unknown {
  if (!(error instanceof DOMException)) return error;
  switch (error.name) {
    // Every now and then the browser says the second when the room runs out in the middle of a write.
    case 'QuotaExceededError':
    case 'AbortError':
      return new StorageFullError('There is no room for the file', { cause: error });
    case 'SecurityError':
      return new StorageRefusedError('The browser gives no files', { cause: error });
    case 'NoModificationAllowedError':
      return new StorageBusyError('The file is in use', { cause: error });
    default:
      return error;
  }
}

export async function stored<Result>(step: Promise<Result>): Promise<Result> {
  try {
    return await step;
  } catch (error) {
    throw asStorageError(error);
  }
}
