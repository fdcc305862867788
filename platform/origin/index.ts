/** The full address of a service. A path, or nothing, means one at the server that the app came from. */
export const addressAtOrigin = (setting: string): string =>
  new URL(setting, location.origin).href.replace(/\/$/, '');
