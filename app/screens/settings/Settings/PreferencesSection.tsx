/*
 * Shows the preferences that are there with or without an account: start tab, currency, language,
 * theme and notifications. Values are read from the app's store and choices are dispatched back to
 * it, so the rows keep no copy of their own. The exceptions are language, which is chosen on
 * another screen, and notifications, which follow the permission hook. Currency and notifications
 * are components of their own, so their state doesn't render the whole section again.
 */
import { useNavigation } from '@react-navigation/core';
import { chooseCurrency, initialRouteName, type TabName } from '@app/actions/loginActions';
import { setIsDarkTheme, toggleUseSystemSettings } from '@app/actions/themeActions';
import {
  DEPENDENT_ROW_INDENT,
  RowDivider,
  SectionCard,
  SectionHeader,
  SwitchRow,
  ValueRow,
} from '@app/components/settings';
import { IconButton } from '@app/components/ui/IconButton';
import { SelectAnchor, SelectMenu } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import { currencyEntry, SUPPORTED_CURRENCIES } from '@app/lib/currency';
import { useTranslation } from '@app/lib/i18n';
import { allLanguages } from '@app/lib/i18n/allLanguages';
import { notify } from '@app/lib/notices';
import { enableNotifications, useNotificationPermission } from '@app/lib/push/permission';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { StartScreenPicker } from './StartScreenPicker';
import styles from './Settings.module.css';

/**
 * Built once when the module loads, as the supported currencies are a constant. Each label joins
 * the code and its symbol with a space.
 */
const CURRENCY_OPTIONS = SUPPORTED_CURRENCIES.map((code) => ({
  value: code,
  label: `${code} ${currencyEntry(code).symbol}`,
}));

export function PreferencesSection() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const dispatch = useAppDispatch();
  const startTab = useAppState(({ loginReducer }) => loginReducer.initialRouteName);
  // With the device setting on, the dark mode switch is disabled but still shows the theme in the
  // store. It is indented to mark that it depends on the switch above it.
  const { isDark, useSystemSettings } = useAppState(({ themeReducer }) => themeReducer);
  const code = useAppState(({ i18nReducer }) => i18nReducer.language);
  // A code that isn't in the list gives undefined, and the row then shows the bare code. For a
  // known language, the flag and the native name are joined by two spaces; a language without a
  // flag shows the name alone, because empty parts are filtered out first.
  const language = allLanguages.find((language) => language.code === code);

  // The picker reports a press on the tab that is already chosen too, so the comparison here keeps
  // such a press from dispatching.
  function chooseStart(tab: TabName) {
    if (tab !== startTab) dispatch(initialRouteName({ initialRouteName: tab }));
  }

  return (
    <section>
      <SectionHeader label={t('screens:settings.preferencesHeader')} />
      <SectionCard>
        <StartScreenPicker
          heading={t('screens:settings.startScreen')}
          value={startTab}
          onSelect={chooseStart}
        />
        <RowDivider />
        <CurrencyRow />
        <RowDivider />
        <ValueRow
          heading={t('screens:settings.language')}
          value={language ? [language.flag, language.nativeName].filter(Boolean).join('  ') : code}
          onPress={() => navigation.navigate('LanguageSelection')}
        />
        <RowDivider />
        <SwitchRow
          heading={t('components.themeController.useDeviceSetting')}
          value={useSystemSettings}
          onValueChange={() => dispatch(toggleUseSystemSettings())}
        />
        <RowDivider indent={DEPENDENT_ROW_INDENT} />
        <SwitchRow
          heading={t('components.themeController.darkMode')}
          value={isDark}
          onValueChange={(isDark) => dispatch(setIsDarkTheme(isDark))}
          disabled={useSystemSettings}
          indent={DEPENDENT_ROW_INDENT}
        />
        <RowDivider />
        <NotificationsRow />
      </SectionCard>
    </section>
  );
}

function CurrencyRow() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // The default applies only to an undefined code. Rates are stated against the dollar, so USD
  // counts as the home currency.
  const { code = 'USD', rate } = useAppState(({ loginReducer }) => loginReducer.currency);
  // Decides about the info button and the rate line. With EUR and a rate of 0.9 both appear; with
  // EUR and a missing or zero rate only the button does; with USD neither.
  const isForeign = code !== 'USD';
  // Serves twice: as the button's label for screen readers and as the text of the notice that a
  // press brings up.
  const explanation = t('screens:settings.currencyAlert');
  return (
    <div className={styles.currency}>
      <div className={styles.currencyText}>
        <span className={styles.currencyName}>
          <CustomText className={styles.heading}>{t('screens:settings.currency')}</CustomText>
          {isForeign && (
            <IconButton
              icon="information-outline"
              size={18}
              accessibilityLabel={explanation}
              className={styles.explain}
              onPress={() => notify(explanation, 'info', { long: true })}
            />
          )}
        </span>
        {isForeign && Boolean(rate) && (
          <CustomText className={styles.rate}>
            {t('screens:settings.usdExchangeRate', { rate, code })}
          </CustomText>
        )}
      </div>
      <SelectMenu
        options={CURRENCY_OPTIONS}
        value={code}
        onSelect={(chosen) => chosen !== code && dispatch(chooseCurrency(chosen))}
        maxRows={7.5}
        openAtSelected
        optionMinWidth={140}
        testID="currency"
        anchor={(menu) => (
          <SelectAnchor
            {...menu}
            label={CURRENCY_OPTIONS.find(({ value }) => value === code)?.label ?? code}
            accessibilityLabel={`${t('screens:settings.currency')}: ${code}`}
          />
        )}
      />
    </div>
  );
}

function NotificationsRow() {
  const { t } = useTranslation();
  // Until the permission is known the row has no value, rather than claiming that notifications
  // are off.
  const permission = useNotificationPermission();
  return (
    <ValueRow
      heading={t('screens:settings.notifications')}
      value={
        permission &&
        t(permission.on ? 'screens:settings.notificationsOn' : 'screens:settings.notificationsOff')
      }
      testID="notificationsRow"
      onPress={() => void enableNotifications()}
    />
  );
}
