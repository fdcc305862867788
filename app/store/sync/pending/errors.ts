/** The errors of changes that were never sent to the backend. */

export class StaleWriteError extends Error {
  override name = 'StaleWriteError';

  constructor() {
    super('write superseded by a sign-out or account switch');
  }
}

/** The backend has ended the session. The change stays in the outbox until the user signs in again. */
export class SessionOverError extends Error {
  override name = 'SessionOverError';
}

export class OfflineWriteError extends Error {
  override name = 'OfflineWriteError';

  constructor() {
    super('offline: write not sent');
  }
}

/** The list or watchlist that the change belongs to doesn't exist on the backend. */
export class TempInsertFailedError extends Error {
  override name = 'TempInsertFailedError';

  constructor(
    tempId: string,
    /** Its creation was tried and failed; otherwise it is a remnant that nobody creates any more. */
    readonly registered: boolean,
  ) {
    super(`temp container ${tempId} was never created`);
  }
}
