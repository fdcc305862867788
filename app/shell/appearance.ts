/** The app's look and language: as the device has them, unless the user chose others. */
import { colorScheme } from '@platform/colorScheme';
import { watchLocales } from '@platform/locale';
import { syncDeviceLanguage } from '@app/actions/languageActions';
import { setIsDarkTheme } from '@app/actions/themeActions';
import {
  applyLanguageDirection,
  i18n,
  NUMBER_LOCALE_CHANGED,
  resolveDeviceLanguage,
  switchLanguage,
} from '@app/lib/i18n';
import { followChanges, followState } from '@app/store/follow';
import { store } from '@app/store/handle';

/** The longest wait for a translation, after which the app starts in English. */
const PATIENCE_MS = 3000;

/**
 * Sets the theme and language before the first screen is drawn, which would otherwise flash in the other theme and in
 * English.
 */
export async function settleAppearance(): Promise<void> {
  followState(({ themeReducer }) => themeReducer, followDeviceScheme);
  colorScheme.watch(followDeviceScheme);
  followState(({ themeReducer: { isDark, useSystemSettings } }) => {
    if (useSystemSettings) return null;
    return isDark ? 'dark' : 'light';
  }, colorScheme.choose);

  followDeviceLanguage();
  watchLocales(followDeviceLanguage);
  const { language } = store.getState().i18nReducer;
  applyLanguageDirection(language);
  followChanges(({ i18nReducer }) => i18nReducer.language, switchLanguage);
  await Promise.race([switchLanguage(language), new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]);

  followChanges(
    ({ loginReducer }) => loginReducer.currency.code,
    () => i18n.emit(NUMBER_LOCALE_CHANGED),
  );
}

function followDeviceScheme() {
  const { isDark, useSystemSettings } = store.getState().themeReducer;
  const deviceIsDark = colorScheme.current === 'dark';
  if (useSystemSettings && isDark !== deviceIsDark) store.dispatch(setIsDarkTheme(deviceIsDark));
}

const followDeviceLanguage = () => store.dispatch(syncDeviceLanguage(resolveDeviceLanguage()));
