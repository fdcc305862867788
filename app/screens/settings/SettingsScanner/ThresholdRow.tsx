/*
 * Shows the stored threshold as a button that turns into a text field when pressed and back again
 * when the field loses focus. The state `text` decides which of the two is there: undefined means
 * the button, and a string, even an empty one, means the field. The stored dollars are converted
 * for display, and a typed amount is converted back to dollars before it is dispatched.
 */
import { useState } from 'react';
import { updateSetting } from '@app/actions/scannerActions';
import { DEPENDENT_ROW_INDENT } from '@app/components/settings';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { currencyEntry } from '@app/lib/currency';
import { convertUsd, formatNumber, usdFromDisplay, useTranslation } from '@app/lib/i18n';
import { parseAmount } from '@app/lib/prices/money';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { ControlRow } from './ControlRow';
import styles from './SettingsScanner.module.css';

/**
 * The fallback currency. With a rate of 1, dollars pass through a conversion unchanged.
 */
const DOLLARS = { ...currencyEntry('USD'), rate: 1 };

/** The least worth of a card that gets the special chime. It is stored in US dollars and shown in the user's currency. */
export function ThresholdRow() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { highValueThreshold } = useScannerSettings();
  const chosen = useAppState(({ loginReducer }) => loginReducer.currency);
  // When the chosen currency can't be converted, symbol and amount both fall back to dollars, so a
  // dollar figure never stands beside a foreign symbol.
  const currency = convertUsd(1, chosen) === null ? DOLLARS : chosen;
  const amount = convertUsd(highValueThreshold, currency) ?? highValueThreshold;
  const [text, setText] = useState<string>();
  const heading = t('components.settingsScannerMenu.highValueThreshold');
  const shown = `${currency.symbol}${formatNumber(amount)}`;

  function finish() {
    const entered = parseAmount(text!);
    // Zero, a negative number and NaN all fail the comparison, so such input stores nothing.
    const usd = entered > 0 ? usdFromDisplay(entered, currency) : null;
    // The field begins with a rounded amount: whoever only looks at it must not change what is stored.
    if (usd !== null && text !== wholeText(amount)) dispatch(updateSetting('highValueThreshold', usd));
    // Runs whether or not anything was stored: rejected input is dropped and the button shows the
    // stored amount again.
    setText(undefined);
  }

  return (
    <ControlRow
      heading={heading}
      indent={DEPENDENT_ROW_INDENT}
      control={
        text === undefined ? (
          <Pressable
            accessibilityLabel={`${heading}, ${shown}`}
            aria-description={t('components.settingsScannerMenu.tapToEdit')}
            className={styles.threshold}
            onPress={() => setText(wholeText(amount))}
          >
            {shown}
            <MaterialDesignIcons name="pencil" size={16} />
          </Pressable>
        ) : (
          <input
            autoFocus
            aria-label={heading}
            inputMode="decimal"
            enterKeyHint="done"
            className={styles.field}
            value={text}
            onChange={({ target }) => setText(target.value)}
            onFocus={({ target }) => target.select()}
            onBlur={finish}
            onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
          />
        )
      }
    />
  );
}

/**
 * Gives both the field's first text and the text that `finish` compares with, so the two must
 * round alike. An amount of 24.6 opens as "25", and leaving "25" there dispatches nothing.
 */
const wholeText = (amount: number) => String(Math.round(amount));
