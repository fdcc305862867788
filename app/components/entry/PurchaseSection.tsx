import { CustomText } from '@app/components/ui/Text';
import { FieldError } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { formatAmount } from '@app/lib/prices/money';
import type { CollectionRow } from '@app/lib/userData/records';
import { classNames } from '@app/utils/classNames';
import { AmountField } from './AmountField';
import { DateField } from './DateField';
import { certLocksQty, formPurchase, MAX_NOTE_LENGTH } from './entryForm';
import styles from './fields.module.css';
import { FieldLabel, Hint } from './formFieldPieces';
import type { EntryEditor } from './useEntryForm';

/** What an entry cost, when it was bought, and what else its owner wants to remember. */
export function PurchaseSection({ editor, row }: { editor: EntryEditor; row: CollectionRow | undefined }) {
  const { t } = useTranslation();
  const { form, change, errors, setError, today } = editor;
  const text = (key: string) => t(`components.collectionEntry.${key}`);
  const error = errors.purchase && text(errors.purchase);
  const { purchasePrice } = formPurchase(form);
  const qty = certLocksQty(form) ? 1 : form.quantity;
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
        onCheck={(purchase) => setError({ purchase })}
        error={error}
        currency={form.purchaseCurrency}
        onCurrency={(purchaseCurrency) => change({ purchaseCurrency })}
        storedCurrency={row?.purchasePriceCurrency}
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
