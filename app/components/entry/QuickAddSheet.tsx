/*
 * Lets the user set how many copies of each printing one list holds, with a stepper for each
 * printing. The counts, the chosen list and the pending changes live in useQuickAdd, and nothing
 * is written until commit. Leaving with unsaved changes asks first, and saving without a list
 * opens the picker instead. Closing goes through the sheet itself: close starts it, and the parent
 * hears of it once the sheet reports an index below zero.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { BottomSheetCustom, type BottomSheetHandle } from '@app/components/ui/BottomSheet';
import type { QuickAddPayload } from '@app/lib/sheets/quickAdd';
import { DiscardDialog } from '@app/components/ui/DiscardDialog';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { ListPickerModal } from '@app/components/lists/ListPicker';
import { Pressable } from '@app/components/ui/Pressable';
import {
  AddingToPill,
  ItemTile,
  QuantityStepper,
  SheetActions,
  sheetStyles,
} from '@app/components/entry/sheetPieces';
import { CustomText } from '@app/components/ui/Text';
import { useItem, useVariantTypesVersion } from '@app/lib/catalog/hooks';
import { conditionApplies, toItemId } from '@app/lib/catalog/regions';
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import { openEntrySheet } from '@app/lib/sheets/entry';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import type { CollectionRow } from '@app/lib/userData/records';
import styles from './entry.module.css';
import { MAX_ENTRY_QTY } from './entryForm';
import { FieldLabel, Hint } from './formFieldPieces';
import { useQuickAdd } from './useQuickAdd';

/** How many copies of each printing one list has. */
export default function QuickAddSheet({ request, onClose }: HostedSheetProps<QuickAddPayload>) {
  const { t } = useTranslation();
  const sheet = useRef<BottomSheetHandle>(null);
  // The request is null while the sheet is closed, so there may be no id to look up.
  const { item, loading } = useItem(request?.itemId);
  const quickAdd = useQuickAdd(request, item);
  const { list, isDirty } = quickAdd;
  useVariantTypesVersion();

  const [isPicking, setPicking] = useState(false);
  const [isAsking, setAsking] = useState(false);

  // Tells one request from the next. A second request for the same card changes nothing else that
  // would bring the sheet up again.
  const seq = request?.seq;
  useEffect(() => {
    if (seq !== undefined) sheet.current?.snapToIndex(0);
  }, [seq]);

  // Waits for loading to end, so a card that is still on its way isn't reported as missing.
  const isMissing = request !== null && !item && !loading;
  const giveUp = useEffectEvent(() => {
    // The notice is only for a well-formed id that leads to no card; with an id that can't be read
    // as one, the sheet closes silently.
    if (toItemId(request?.itemId) !== null) notify({ messageKey: 'screens:card.cardNotFound' });
    onClose();
  });
  useEffect(() => {
    if (isMissing) giveUp();
  }, [isMissing]);

  function close() {
    keyboard.hide();
    // Doesn't call onClose itself. The sheet does that through onChange when it has reached the
    // closed position.
    sheet.current?.close();
  }

  // Returns true if the question is now on screen, which tells the Cancel button not to close the
  // sheet.
  function asksFirst(): boolean {
    keyboard.hide();
    if (isDirty) setAsking(true);
    return isDirty;
  }

  function pickList() {
    keyboard.hide();
    setPicking(true);
  }

  // The result says whether the caller may go on. Without a list it is false, so the sheet stays
  // open behind the picker with the quantities kept.
  function commit(): boolean {
    if (list) return quickAdd.commit();
    notify({ messageKey: 'toasts:lists.chooseList' });
    pickList();
    return false;
  }

  function addWithDetails() {
    // Commit stands last, so nothing is written unless there are a request and a list to go on
    // with. If it fails, the user stays here and no second sheet opens.
    if (!request || !list || !commit()) return;
    close();
    // The entry sheet starts with the same card and list, after the quantities set here are saved.
    openEntrySheet({ mode: 'add', itemId: request.itemId, listId: list.id });
  }

  const chooseList = t('components.quickAdd.chooseList');
  // Dragging the sheet down is switched off while there are changes, as that would lose them
  // without a question.
  return (
    <>
      <BottomSheetCustom
        ref={sheet}
        index={request ? 0 : -1}
        panDownToClose={!isDirty}
        onRequestClose={asksFirst}
        onChange={(index) => index < 0 && onClose()}
        accessibilityLabel={t('components.quickAdd.title')}
        testID="quick-add-sheet"
      >
        {item && (
          <div className={sheetStyles.content}>
            <div className={sheetStyles.titleRow}>
              <CustomText as="h2" numberOfLines={1} className={sheetStyles.title}>
                {t('components.quickAdd.title')}
              </CustomText>
              <AddingToPill
                name={list?.name ?? chooseList}
                a11yLabel={
                  list ? t('components.collectionContainer.changeListA11y', { name: list.name }) : chooseList
                }
                onPress={pickList}
              />
            </div>
            <ItemTile item={item} />
            <Status rows={quickAdd.rows} />
            <FieldLabel>{t('components.collectionEntry.quantity')}</FieldLabel>
            {quickAdd.printings.map((variant) => {
              const label = getVariantLabel(variant);
              const others = quickAdd.otherCount(variant);
              // The lowest quantity is 0, unlike in the entry editor, where it is 1: here a
              // printing may have no copies in the list.
              return (
                <div key={variant} className={styles.printing}>
                  <div>
                    <CustomText as="p" numberOfLines={2}>
                      {label}
                    </CustomText>
                    {others > 0 && <Hint>{t('components.condition.otherEntries', { count: others })}</Hint>}
                  </div>
                  <QuantityStepper
                    value={quickAdd.quantityOf(variant)}
                    min={0}
                    max={MAX_ENTRY_QTY}
                    subject={label}
                    onChange={(quantity) => quickAdd.setQuantity(variant, quantity)}
                  />
                </div>
              );
            })}
            {list && (
              <Pressable className={styles.link} onPress={addWithDetails}>
                {t(`components.quickAdd.${conditionApplies(item) ? 'addEntry' : 'addEntrySealed'}`)}
                <MaterialDesignIcons name="chevron-right" size={20} />
              </Pressable>
            )}
            <SheetActions
              onCancel={() => asksFirst() || close()}
              onSave={() => commit() && close()}
              saveDisabled={!isDirty}
            />
          </div>
        )}
      </BottomSheetCustom>
      <ListPickerModal
        visible={isPicking}
        onHide={() => setPicking(false)}
        selectedListId={list?.id}
        holdingCounts={copiesByList(quickAdd.rows)}
        onSelect={quickAdd.pickList}
        onCreate={quickAdd.listCreated}
      />
      <DiscardDialog
        visible={isAsking}
        onKeep={() => setAsking(false)}
        onDiscard={() => {
          // Then close is called directly and not asksFirst, which would ask again because the
          // changes are still pending.
          setAsking(false);
          close();
        }}
      />
    </>
  );
}

/**
 * Adds up the copies for each list, as a list can have several rows for one card. Rows of 2 and 1
 * in list a and 4 in list b give a 3 and b 4. Without rows the map is empty.
 */
function copiesByList(rows: readonly CollectionRow[]): ReadonlyMap<string, number> {
  const copies = new Map<string, number>();
  for (const { listId, quantity } of rows) copies.set(listId, (copies.get(listId) ?? 0) + quantity);
  return copies;
}

/** Tells how many copies of the card the user has in all lists. */
function Status({ rows }: { rows: readonly CollectionRow[] }) {
  const { t } = useTranslation();
  const lists = copiesByList(rows);
  // The starting value of 0 is needed for a card that nobody has added yet, since reduce on an
  // empty array would throw without it.
  const count = [...lists.values()].reduce((sum, copies) => sum + copies, 0);
  // The empty case is tested first, so what is left differs only in the number of lists. Copies of
  // 3 and 4 in two lists give a count of 7 and an n of 2.
  const key =
    count === 0 ? 'zeroCollected' : lists.size === 1 ? 'collectedInOneList' : 'collectedInManyLists';
  return (
    <div className={styles.status}>
      {count > 0 ? (
        <MaterialDesignIcons name="check-circle" size={18} color="var(--success-text)" />
      ) : (
        <MaterialDesignIcons name="checkbox-blank-circle-outline" size={18} />
      )}
      <CustomText variant="bodySmall">{t(`components.quickAdd.${key}`, { count, n: lists.size })}</CustomText>
    </div>
  );
}
