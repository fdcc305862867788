/** The app's look and language: as the device has them, unless the user chose others. */
import { colorScheme } from '@platform/colorScheme';
import { watchLocales } from '@platform/locale';
import { setPageLanguage } from '@platform/pageLanguage';
import { syncDeviceLanguage } from '@app/actions/languageActions';
import { setIsDarkTheme } from '@app/actions/themeActions';
import {
  fetchLanguage,
  i18n,
  loadLanguage,
  NUMBER_LOCALE_CHANGED,
  resolveDeviceLanguage,
} from '@app/lib/i18n';
import { followState } from '@app/store/follow';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

const RIGHT_TO_LEFT = ['ar', 'he'];

/** Must be settled before the first screen is drawn, or it would show the other look and English for a moment. */
export async function settleAppearance(): Promise<void> {
  followState(({ themeReducer }) => themeReducer, followDeviceScheme);
  colorScheme.watch(followDeviceScheme);
  followState(({ themeReducer: { isDark, useSystemSettings } }) => {
    if (useSystemSettings) return null;
    return isDark ? 'dark' : 'light';
  }, colorScheme.choose);

  followDeviceLanguage();
  watchLocales(followDeviceLanguage);
  await fetchLanguage(store.getState().i18nReducer.language).catch(recordErrorOnce);
  followState(({ i18nReducer }) => i18nReducer.language, speak);

  let isFirst = true;
  followState(
    ({ loginReducer }) => loginReducer.currency.code,
    () => {
      if (!isFirst) i18n.emit(NUMBER_LOCALE_CHANGED);
      isFirst = false;
    },
  );
}

function followDeviceScheme() {
  const { isDark, useSystemSettings } = store.getState().themeReducer;
  const deviceIsDark = colorScheme.current === 'dark';
  if (useSystemSettings && isDark !== deviceIsDark) store.dispatch(setIsDarkTheme(deviceIsDark));
}

const followDeviceLanguage = () => store.dispatch(syncDeviceLanguage(resolveDeviceLanguage()));

function speak(language: string) {
  if (!language) return;
  loadLanguage(language);
  i18n.changeLanguage(language).catch(recordErrorOnce);
  setPageLanguage(language, RIGHT_TO_LEFT.includes(language) ? 'rtl' : 'ltr');
}
