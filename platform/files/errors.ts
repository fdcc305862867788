import { StorageBusyError, StorageFullError, StorageRefusedError } from '@platform/storage';

/**
 * Translates the browser's errors to those of `platform/storage`. Errors that aren't about storage stay as they are.
 */
export function asStorageError(error: unknown): unknown {
  if (!(error instanceof DOMException)) return error;
  switch (error.name) {
    // Some browsers report an AbortError when storage runs out during a write.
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
