/**
 * Thrown by `writerDb` when opening has left no database to use.
 */
export class UserDataUnavailableError extends Error {
  override name = 'UserDataUnavailableError';

  constructor() {
    super('user data unavailable');
  }
}
