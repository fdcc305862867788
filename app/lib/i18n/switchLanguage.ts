import { notify } from '@app/lib/notices';
import { applyLanguageDirection } from './direction';
import { speak } from './speak';

/** Speaks the language from now on, and tells the user what that doesn't change. False when the present one stays. */
export async function switchLanguage(language: string): Promise<boolean> {
  try {
    if (!(await speak(language))) return false;
  } catch {
    notify({ messageKey: 'screens:languageSelection.unavailable' }, 'error');
    return false;
  }
  if (applyLanguageDirection(language))
    notify({ messageKey: 'screens:languageSelection.restartRequired' }, 'info', { long: true });
  return true;
}
