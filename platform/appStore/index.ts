/**
 * The app store. A browser has none: a page always comes in its newest version from its own server. The drawn phone can
 * simulate a store.
 */
import { device } from '@platform/device';

interface InstallReferrer {
  referrer: string;
  /** Milliseconds since the epoch. */
  clickAtMs?: number;
  installBeginAtMs?: number;
}

export const appStore = {
  /** The newest version there is; nothing when the store can't be reached. */
  newestVersion: async (installed: string): Promise<string | undefined> =>
    device.facts.online === false ? undefined : (device.facts.storeVersion ?? installed),

  canAskForReview: async (): Promise<boolean> => device.system?.askForReview !== undefined,

  /** Shows the store's prompt for a review; resolves once the user has answered or closed it. */
  askForReview: async (): Promise<void> => device.system?.askForReview?.(),

  /** The parameters of the link that led to the store, for install attribution. */
  installReferrer: async (): Promise<InstallReferrer | undefined> =>
    device.facts.installReferrer === undefined ? undefined : { referrer: device.facts.installReferrer },
};
