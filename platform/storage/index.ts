/** The errors of the phone's storage. Their names say what happened, so that the app can tell the user. */

/** The browser gives this page no storage of its own: a private window, a setting, an address without HTTPS. */
export class StorageRefusedError extends Error {
  override name = 'StorageRefusedError';
}

/** The device or the browser's share of it is full. */
export class StorageFullError extends Error {
  override name = 'StorageFullError';
}

/** The browser has thrown away what the page had stored, while it was open: only a new start gets other files. */
export class StorageLostError extends Error {
  override name = 'StorageLostError';
}

/** Another tab or process has locked the data. They are intact, and a retry may succeed. */
export class StorageBusyError extends Error {
  override name = 'StorageBusyError';
}
