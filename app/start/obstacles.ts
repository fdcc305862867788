/** What keeps the app from starting, in the user's words. They are fetched when they are wanted, which is seldom. */
import { admitDelay, showOnSplash } from '@platform/splash';
import { StorageBusyError, StorageFullError, StorageRefusedError } from '@platform/storage';
import { recordErrorOnce } from '../utils/logs';
import { likelyLanguage } from './language';

type Obstacle = 'openElsewhere' | 'noStorage' | 'full' | 'busy' | 'failed';

export function obstacleOf(error: unknown): Obstacle {
  if (error instanceof StorageRefusedError) return 'noStorage';
  if (error instanceof StorageFullError) return 'full';
  if (error instanceof StorageBusyError) return 'busy';
  return 'failed';
}

export async function tellOf(
  obstacle: Obstacle,
  help: { label: 'useHere' | 'tryAgain'; run: () => void },
): Promise<void> {
  try {
    const { i18n, speak } = await import('../lib/i18n');
    await speak(likelyLanguage()).catch(recordErrorOnce);
    const word = (name: string) => i18n.t(`screens:start.${name}`);
    showOnSplash({ text: word(obstacle), action: { label: word(help.label), run: help.run } });
  } catch {
    // Not even the words arrive.
    admitDelay();
  }
}
