/*
 * Shows a line for each printing of a card with its price and its count of plain copies in the
 * target list, and changes that count by tap or by typing. Both ways end in setCount, which reads
 * the stored row, works out the wanted number and dispatches one row write. The counts on screen
 * come back through the rows prop, so no count is kept in state here. Where no list is targeted,
 * the controls that add, type or open details show the list picker instead. CountField takes the
 * place of one printing's count while it is typed and reports back a single time.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { announce } from '@platform/announce';
import { editRows } from '@app/actions/collectionActions';
import { IconButton } from '@app/components/ui/IconButton';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { useKeyboardHeight } from '@app/components/ui/layer';
import { ListPickerModal } from '@app/components/lists/ListPicker';
import { useTargetList } from '@app/components/lists/useTargetList';
import { Pressable } from '@app/components/ui/Pressable';
import { AddingToPill } from '@app/components/entry/sheetPieces';
import { CustomText } from '@app/components/ui/Text';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { collectionVariantCodes, getVariantLabel, type VariantCode } from '@app/lib/catalog/variantTypes';
import { openEntrySheet } from '@app/lib/sheets/entry';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import { plainVersionOf, stepperCounts } from '@app/lib/userData/plainCopies';
import { findPlainRow } from '@app/lib/userData/reads';
import type { CollectionRow } from '@app/lib/userData/records';
import { plainRowWrite } from '@app/store/sync/collectionRows';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { digitsIn } from '@app/utils/typedDigits';
import styles from './Collection.module.css';

/**
 * Tied to the three digits that CountField lets through: a higher limit needs a longer slice
 * there, or the new numbers could be reached by taps but not by typing.
 */
const MOST_COPIES = 999;

interface Props {
  cardId: string;
  item: CatalogItem | undefined;
  rows: readonly CollectionRow[];
}

/** Adds plain copies to one list and takes them away, a tap each. */
export function CollectionSteppers({ cardId, item, rows }: Props) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  const list = useTargetList();
  const [isPicking, setPicking] = useState(false);
  // Holds the printing whose count is being typed. As it is a single value, two fields can't be
  // open at once.
  const [typing, setTyping] = useState<VariantCode>();

  // The condition and language that a plain copy of this card has. Both the counts on screen and
  // the writes in setCount go by it, so they speak of the same row. Without an item there is no
  // version, the counts show 0 and setCount writes nothing.
  const version = item && plainVersionOf(item);
  const counts = version && stepperCounts(rows, list?.id, version);
  // A card with variants is priced by printing, one without them by its headline price. With no
  // item the result is undefined, and the price then has no role or label for screen readers.
  const priceOf = (variant: VariantCode) =>
    item && formatConvertedPrice(item.variants.length > 0 ? item.prices[variant] : item.headline, currency);

  /** The new count follows from the one that is stored now: of two quick taps the second counts on from the first. */
  function setCount(variant: VariantCode, next: (count: number) => number, isCountedOn = true) {
    // The tap isn't remembered: once a list has been picked, the user has to press again for the
    // count to change.
    if (!list) return setPicking(true);
    if (!version) return;
    const { condition, language } = version;
    // A printing without a stored row counts as 0, so its first plus asks for 1.
    const count = findPlainRow(list.id, cardId, variant, condition, language)?.quantity ?? 0;
    // The stored count can be lower than the one drawn. If the screen still shows 1 but 0 is
    // stored, a minus gives -1, which becomes 0, equals the stored count and ends on the next line
    // without a write.
    const wanted = Math.max(0, next(count));
    // The comparison stands first so that a press that changes nothing doesn't reach the network
    // check, which may refuse.
    if (wanted === count || !onlineOrRefuse()) return;
    const write = plainRowWrite(list.id, cardId, variant, condition, language, wanted);
    // Plus and minus leave isCountedOn at true, since they build on the stored count; a typed
    // number passes false, since it replaces that count.
    dispatch(editRows(list.id, [{ ...write, isCountedOn }], { silent: true }));
    // Reached only after a dispatch, so an unchanged or refused count isn't announced.
    announce(t('a11y.quantity', { qty: wanted }));
  }

  function addWithDetails() {
    if (list) openEntrySheet({ mode: 'add', itemId: cardId, listId: list.id });
    else setPicking(true);
  }

  const details = t('components.collectionEntry.addWithDetails');
  return (
    <div className={styles.steppers}>
      <AddingToPill
        name={list?.name ?? t('components.collectionContainer.selectList')}
        a11yLabel={t('components.collectionContainer.changeListA11y', {
          name: list?.name ?? t('components.collectionContainer.none'),
        })}
        onPress={() => setPicking(true)}
      />
      {collectionVariantCodes(item).map((variant) => {
        const label = getVariantLabel(variant);
        const price = priceOf(variant);
        const count = counts?.plain.get(variant) ?? 0;
        // Copies of this printing that the stepper doesn't count. They appear as a note beneath,
        // and plus and minus leave them alone.
        const others = counts?.other.get(variant) ?? 0;
        return (
          <div key={variant} className={styles.printing}>
            <CustomText numberOfLines={2} className={styles.label}>
              {label}
            </CustomText>
            <CustomText
              tabular
              role={price ? 'img' : undefined}
              aria-label={
                price ? t('components.collectionContainer.marketValueA11y', { value: price }) : undefined
              }
              className={styles.price}
            >
              {price}
            </CustomText>
            <IconButton
              icon="minus"
              disabled={count === 0}
              accessibilityLabel={t('components.collectionContainer.removeVariantA11y', { variant: label })}
              onPress={() => setCount(variant, (now) => now - 1)}
            />
            {typing === variant ? (
              <CountField
                label={t('components.quickAdd.quantityA11y', { variant: label })}
                count={count}
                onDone={(wanted) => {
                  // Closes the field whatever was typed, even when the number is the same and
                  // nothing follows.
                  setTyping(undefined);
                  // The function ignores the stored count: with 3 stored and 12 typed, the wanted
                  // count is 12, not 15. Leaving the field untouched doesn't reach setCount.
                  if (wanted !== count) setCount(variant, () => wanted, false);
                }}
              />
            ) : (
              <Pressable
                accessibilityLabel={t('components.collectionContainer.editCountA11y', {
                  variant: label,
                  n: count,
                })}
                className={styles.count}
                onPress={() => (list ? setTyping(variant) : setPicking(true))}
              >
                {count}
              </Pressable>
            )}
            <IconButton
              icon="plus"
              disabled={count >= MOST_COPIES}
              accessibilityLabel={t('components.collectionContainer.addVariantA11y', { variant: label })}
              onPress={() => setCount(variant, (now) => (now < MOST_COPIES ? now + 1 : now))}
            />
            {others > 0 && (
              <CustomText variant="bodySmall" className={styles.others}>
                {t('components.condition.otherEntries', { count: others })}
              </CustomText>
            )}
          </div>
        );
      })}
      <Pressable className={styles.details} onPress={addWithDetails}>
        <MaterialDesignIcons name="plus-circle-outline" size={20} />
        {details}
      </Pressable>
      <ListPickerModal visible={isPicking} onHide={() => setPicking(false)} />
    </div>
  );
}

interface FieldProps {
  label: string;
  count: number;
  /** Called once, with what was typed when the field was left. */
  onDone: (count: number) => void;
}

/**
 * Keeps the typed text as a string, so that the field can be empty while the user types. Only the
 * first three digits are kept, which bounds the result to 0 through 999 without a further check.
 */
function CountField({ label, count, onDone }: FieldProps) {
  const [text, setText] = useState(String(count));
  const field = useRef<HTMLInputElement>(null);
  // Enter finishes the field and so has it removed, and a blur may follow. A ref changes at once,
  // without waiting for a render, so the second call already sees it.
  const isDone = useRef(false);
  const keyboardHeight = useKeyboardHeight();

  // Selects the old count on mount, so that the first digit typed replaces it. Without this,
  // typing 5 into a field with 12 could give 125.
  useLayoutEffect(() => field.current?.select(), []);
  useLayoutEffect(() => {
    // The margin is what the keyboard covers, so that the field comes to stand above it.
    if (keyboardHeight > 0) field.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }, [keyboardHeight]);

  function finish() {
    if (isDone.current) return;
    isDone.current = true;
    // An empty field becomes 0, which takes away the plain copies of this printing; leading zeros
    // vanish, so 007 is 7.
    onDone(Number(text));
  }
  return (
    <input
      ref={field}
      inputMode="numeric"
      enterKeyHint="done"
      autoComplete="off"
      aria-label={label}
      className={styles.count}
      style={{ scrollMarginBlockEnd: keyboardHeight + 40 }}
      value={text}
      onChange={({ target }) => setText(digitsIn(target.value).slice(0, 3))}
      onBlur={finish}
      onKeyDown={(event) => event.key === 'Enter' && finish()}
    />
  );
}
