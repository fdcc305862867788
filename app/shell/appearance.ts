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
import { store, type AppState } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

const RIGHT_TO_LEFT = ['ar', 'he'];

/** English now is better than nothing at all. */
const PATIENCE_MS = 3000;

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
  let speaking: Promise<void> | undefined;
  followState(chosenLanguage, (language) => (speaking = speak(language)));
  await Promise.race([speaking, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]);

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

const chosenLanguage = ({ i18nReducer }: AppState) => i18nReducer.language;

async function speak(language: string) {
  await fetchLanguage(language).catch(recordErrorOnce);
  // The user may have chosen another one while the texts were on their way.
  if (!language || language !== chosenLanguage(store.getState())) return;
  loadLanguage(language);
  await i18n.changeLanguage(language);
  setPageLanguage(language, RIGHT_TO_LEFT.includes(language) ? 'rtl' : 'ltr');
}
