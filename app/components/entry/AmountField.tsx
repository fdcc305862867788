import { formatAmount } from '@app/lib/prices/money';
import { CurrencyToggle } from './CurrencyToggle';
import { validateFixed, type ValueError } from './entryForm';
import styles from './fields.module.css';
import { EntryInput } from './formFieldPieces';

interface Props {
  label: string;
  text: string;
  onChangeText: (text: string) => void;
  /** Of what was typed, once the field is left; null again as soon as somebody types. */
  onCheck: (error: ValueError | null) => void;
  error: string | null;
  currency: string;
  onCurrency: (code: string) => void;
  /** Of the amount that the edited entry has. */
  storedCurrency: string | null | undefined;
  /** Of the text that names a currency here. */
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
