import { notify } from '@app/lib/notices';
import { applyLanguageDirection } from './direction';
import { applyLanguage } from './applyLanguage';

/** Switches to the language, and tells the user what that doesn't change. Returns false when the current one stays. */
export async function switchLanguage(language: string): Promise<boolean> {
  try {
    if (!(await applyLanguage(language))) return false;
  } catch {
    notify({ messageKey: 'screens:languageSelection.unavailable' }, 'error');
    return false;
  }
  if (applyLanguageDirection(language))
    notify({ messageKey: 'screens:languageSelection.restartRequired' }, 'info', { long: true });
  return true;
}
