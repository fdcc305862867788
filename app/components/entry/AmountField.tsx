import { formatAmount } from '@app/lib/prices/money';
import { CurrencyToggle } from './CurrencyToggle';
import { validateFixed, type ValueError } from './entryForm';
import styles from './fields.module.css';
import { EntryInput } from './formFieldPieces';

interface Props {
  label: string;
  text: string;
  onChangeText: (text: string) => void;
  /** Hears whether the amount is valid once the field is left, and null as soon as somebody types again. */
  onCheck: (error: ValueError | null) => void;
  error: string | null;
  currency: string;
  onCurrency: (code: string) => void;
  /** The currency of the amount that the edited entry has. */
  storedCurrency: string | null | undefined;
  /** The key of the text that tells screen readers of a currency here. */
  currencyA11yKey: string;
}

/** An amount of money in one of a few currencies. */
export const AmountField = ({
  label,
  text,
  onChangeText,
  onCheck,
  error,
  currency,
  onCurrency,
  storedCurrency,
  currencyA11yKey,
}: Props) => (
  <div className={styles.line}>
    <EntryInput
      label={label}
      inputMode="decimal"
      placeholder={formatAmount(0, currency)}
      value={text}
      error={error}
      onChangeText={(typed) => {
        onChangeText(typed);
        onCheck(null);
      }}
      onBlur={() => onCheck(validateFixed(text))}
    />
    <CurrencyToggle
      stored={storedCurrency}
      value={currency}
      onChange={onCurrency}
      a11yKey={currencyA11yKey}
    />
  </div>
);
