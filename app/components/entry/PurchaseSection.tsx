/*
 * Shows the price, currency, date and notes of a purchase. All values come from the form of the
 * parent, and each edit goes back as a patch with a single field. The error takes a round trip:
 * AmountField reports it through onCheck, the parent stores it, and it returns as wrong to be
 * translated and shown.
 */
import { CustomText } from '@app/components/ui/Text';
import { FieldError } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { formatAmount } from '@app/lib/prices/money';
import { classNames } from '@app/utils/classNames';
import { AmountField } from './AmountField';
import { DateField } from './DateField';
import { formPurchase, MAX_NOTE_LENGTH, type PurchaseForm, type ValueError } from './entryForm';
import styles from './fields.module.css';
import { FieldLabel, Hint } from './formFieldPieces';

interface Props {
  /**
   * Only the purchase part of a form is asked for, so a larger form can be passed as it is.
   */
  form: PurchaseForm;
  change: (patch: Partial<PurchaseForm>) => void;
  /**
   * Doubles as the last part of a translation key, so a new kind of error needs a text under
   * components.collectionEntry.
   */
  wrong: ValueError | null;
  onCheck: (error: ValueError | null) => void;
  /**
   * Undefined while there is no stored entry, as when one is being added.
   */
  storedCurrency: string | null | undefined;
  /** The number of copies that the price is for. */
  quantity: number;
  /**
   * The latest date that can be picked, so a purchase can't be dated in the future.
   */
  today: string;
}

/** The fields for the price and date of a purchase, and for notes. */
export function PurchaseSection({
  form,
  change,
  wrong,
  onCheck,
  storedCurrency,
  quantity: qty,
  today,
}: Props) {
  const { t } = useTranslation();
  const text = (key: string) => t(`components.collectionEntry.${key}`);
  const error = wrong && text(wrong);
  // The typed text is turned into a number here only for the total below; the text itself stays in
  // the form as it was typed.
  const { purchasePrice } = formPurchase(form);
  // The price is for one copy. At 2.50 and 3 copies the hint shows a total of 7.50, while a single
  // copy or a missing price shows none.
  return (
    <div className={styles.group}>
      <CustomText as="h3" variant="section">
        {text('purchaseSection')}
      </CustomText>
      <FieldLabel>{text('purchasePrice')}</FieldLabel>
      <AmountField
        label={text('purchasePrice')}
        text={form.purchaseText}
        onChangeText={(purchaseText) => change({ purchaseText })}
        onCheck={onCheck}
        error={error}
        currency={form.purchaseCurrency}
        onCurrency={(purchaseCurrency) => change({ purchaseCurrency })}
        storedCurrency={storedCurrency}
        currencyA11yKey="components.collectionEntry.purchaseCurrencyA11y"
      />
      <FieldError message={error} />
      {purchasePrice !== null && qty > 1 && (
        <Hint>
          {t('components.collectionEntry.purchaseTotal', {
            qty,
            total: formatAmount(purchasePrice * qty, form.purchaseCurrency),
          })}
        </Hint>
      )}
      <DateField
        label={text('purchaseDate')}
        value={form.purchaseDate}
        onChange={(purchaseDate) => change({ purchaseDate })}
        maximumDate={today}
        clearable
      />
      <FieldLabel>{text('notes')}</FieldLabel>
      <textarea
        aria-label={text('notes')}
        className={classNames(styles.input, styles.notes)}
        maxLength={MAX_NOTE_LENGTH}
        placeholder={text('notesPlaceholder')}
        value={form.notesText}
        onChange={(event) => change({ notesText: event.target.value })}
      />
    </div>
  );
}
