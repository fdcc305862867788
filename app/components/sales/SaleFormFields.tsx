/*
 * Draws the fields of a sale and reports what the user enters to a form state that the caller
 * owns. Nothing is stored here: values and faults are read from that state, entries go back
 * through change, and the faults of price, fees and shipping through setError. Amounts are held as
 * the text that was typed. The sheets for selling and for editing share these fields and each pass
 * their own quantity limit.
 */
import { AmountField } from '@app/components/entry/AmountField';
import { DateField } from '@app/components/entry/DateField';
import { MAX_NOTE_LENGTH, validateFixed } from '@app/components/entry/entryForm';
import { EntryInput, FieldLabel, Hint } from '@app/components/entry/formFieldPieces';
import { QuantityStepper, sheetStyles } from '@app/components/entry/sheetPieces';
import { Chip } from '@app/components/ui/Chip';
import { FieldError } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { formatAmount } from '@app/lib/prices/money';
import { SALE_VENUES, venueLabel, venueOf } from '@app/lib/sales/saleVenues';
import { isFutureDate, validateSalePrice, type PriceError } from './saleForm';
import styles from './sales.module.css';
import type { SaleFormState } from './useSaleForm';

interface Props {
  state: SaleFormState;
  /**
   * Upper end of the stepper: the copies in the entry when selling, a fixed limit when editing.
   */
  maxQuantity: number;
  /** Shows how many copies there are to sell. */
  showsMax?: boolean;
  /** The quantity stays 1, since the copy has a certificate of its own. */
  isLocked: boolean;
  /**
   * Passed when a recorded sale is edited, and absent when a new one is made. It goes to the
   * amount field unchanged.
   */
  storedCurrency?: string;
}

/** The fields of a sale: quantity, price, fees, venue and date. */
export function SaleFormFields({ state, maxQuantity, showsMax, isLocked, storedCurrency }: Props) {
  const { t } = useTranslation();
  const { form, change, errors, setError, today } = state;
  const text = (key: string) => t(`components.sale.${key}`);
  // Turns a fault into its message. Only the missing price has a text of its own among the sale
  // texts; the others are shared with the collection entry, so cantBeNegative is looked up as
  // components.collectionEntry.cantBeNegative. Null passes through, and no message is shown.
  const messageOf = (error: PriceError | null) =>
    error && (error === 'priceRequired' ? text(error) : t(`components.collectionEntry.${error}`));
  const price = messageOf(errors.price);
  // Decides only which chip looks selected. The form keeps its own venue until a chip is pressed,
  // so a sale recorded with some other text, such as "A fair", isn't altered by being shown.
  const venue = venueOf(form.venue);

  // A plain function that returns elements, not a component. A component defined in here would be
  // a new type on each render, and React would remount the input and lose the focus at every key
  // press. The field name also yields the form key: fees is kept under feesText, shipping under
  // shippingText.
  const cost = (field: 'fees' | 'shipping') => {
    const error = messageOf(errors[field]);
    return (
      <div className={sheetStyles.section}>
        <FieldLabel>{text(field)}</FieldLabel>
        <EntryInput
          label={text(field)}
          inputMode="decimal"
          placeholder={formatAmount(0, form.currency)}
          value={form[`${field}Text`]}
          error={error}
          onChangeText={(typed) => {
            // The text is kept exactly as typed, so "1.250,00" isn't reformatted under the cursor.
            change({ [`${field}Text`]: typed });
            // Takes an old fault away as soon as the user types. The text is judged again on blur,
            // so a half-typed amount draws no complaint.
            setError({ [field]: null });
          }}
          onBlur={() => setError({ [field]: validateFixed(form[`${field}Text`]) })}
        />
        <FieldError message={error} />
      </div>
    );
  };

  return (
    <>
      <div className={sheetStyles.section}>
        <FieldLabel>{text('quantity')}</FieldLabel>
        <div className={styles.line}>
          <QuantityStepper
            value={form.quantity}
            min={1}
            max={maxQuantity}
            keepsEmptied
            onChange={(quantity) => change({ quantity })}
            lockedValue={isLocked ? '1' : undefined}
          />
          {showsMax && !isLocked && <Hint>{t('components.sale.quantityOf', { max: maxQuantity })}</Hint>}
        </div>
        {isLocked && <Hint>{t('components.grading.entry.certLocksQty')}</Hint>}
      </div>
      <div className={sheetStyles.section}>
        <FieldLabel>{text('salePrice')}</FieldLabel>
        <AmountField
          label={text('salePrice')}
          text={form.priceText}
          onChangeText={(priceText) => change({ priceText })}
          // That it is missing is said only when the sale is to be saved.
          onCheck={() =>
            setError({ price: form.priceText.trim() ? validateSalePrice(form.priceText) : null })
          }
          error={price}
          currency={form.currency}
          onCurrency={(currency) => change({ currency })}
          storedCurrency={storedCurrency}
          currencyA11yKey="components.sale.currencyA11y"
        />
        <FieldError message={price} />
      </div>
      <div className={styles.costs}>
        {cost('fees')}
        {cost('shipping')}
      </div>
      <Hint>{t('components.sale.amountsIn', { code: form.currency })}</Hint>
      <div className={sheetStyles.section}>
        <FieldLabel>{text('soldOn')}</FieldLabel>
        <div role="group" aria-label={text('soldOn')} className={styles.chips}>
          {SALE_VENUES.map((code) => (
            <Chip
              key={code}
              selected={code === venue}
              onPress={() => change({ venue: code === venue ? null : code })}
            >
              {venueLabel(code, t)}
            </Chip>
          ))}
        </div>
      </div>
      <DateField
        label={text('soldDate')}
        value={form.soldDate}
        onChange={(soldDate) => soldDate && change({ soldDate })}
      />
      {isFutureDate(form.soldDate, today) && <Hint>{text('futureDate')}</Hint>}
      <div className={sheetStyles.section}>
        <FieldLabel>{text('note')}</FieldLabel>
        <textarea
          aria-label={text('note')}
          className={styles.note}
          maxLength={MAX_NOTE_LENGTH}
          placeholder={text('notePlaceholder')}
          value={form.noteText}
          onChange={(event) => change({ noteText: event.target.value })}
        />
      </div>
    </>
  );
}
