/**
 * Tells the user on the splash screen why the app can't start. The texts are fetched only then, since they are seldom
 * wanted.
 */
import { admitDelay, showOnSplash } from '@platform/splash';
import { StorageBusyError, StorageFullError, StorageRefusedError } from '@platform/storage';
import { recordErrorOnce } from '../utils/logs';
import { likelyLanguage } from './language';

type StartError = 'openElsewhere' | 'noStorage' | 'full' | 'busy' | 'failed';

export function startErrorOf(error: unknown): StartError {
  if (error instanceof StorageRefusedError) return 'noStorage';
  if (error instanceof StorageFullError) return 'full';
  if (error instanceof StorageBusyError) return 'busy';
  return 'failed';
}

export async function showStartError(
  error: StartError,
  help: { label: 'useHere' | 'tryAgain'; run: () => void },
): Promise<void> {
  try {
    const { i18n, applyLanguage } = await import('../lib/i18n');
    await applyLanguage(likelyLanguage()).catch(recordErrorOnce);
    const word = (name: string) => i18n.t(`screens:start.${name}`);
    showOnSplash({ text: word(error), action: { label: word(help.label), run: help.run } });
  } catch {
    // The texts can't be fetched either, so the splash only admits that it takes longer.
    admitDelay();
  }
}
