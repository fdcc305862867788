import { recordErrorOnce } from './logs';

const PAUSE_MS = 3000;

/** Loads what the app can't do without. A phone may be between two networks just now. */
export async function retrying<Result>(load: () => Promise<Result>): Promise<Result> {
  for (;;) {
    try {
      return await load();
    } catch (error) {
      recordErrorOnce(error);
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    }
  }
}
