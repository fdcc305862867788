import { recordErrorOnce } from './logs';

const PAUSE_MS = 3000;

/**
 * Retries until the load succeeds, for scripts that the app can't do without: a phone may be between two networks just
 * now.
 */
export async function retrying<Result>(load: () => Promise<Result>): Promise<Result> {
  for (let tries = 1; ; tries++) {
    try {
      return await load();
    } catch (error) {
      // Only the first failure is reported: an evening without a network is one failure.
      if (tries === 1) recordErrorOnce(error);
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    }
  }
}
