/*
 * Shows a recorded sale in a sheet where it can be corrected, deleted or returned to a list. Sale
 * looks the record up and holds a latch, so that the sheet ends once, either through an action or
 * because the record has gone. Editor holds the form and works out what differs from the record as
 * it was on opening. Its data changes are run by change, which adds a confirmation and hands them
 * to finish, and finish runs them and closes the sheet.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { deleteSale, editSale, returnSale } from '@app/actions/saleActions';
import { formPurchase } from '@app/components/entry/entryForm';
import { PurchaseSection } from '@app/components/entry/PurchaseSection';
import { sheetStyles } from '@app/components/entry/sheetPieces';
import { ListPickerModal } from '@app/components/lists/ListPicker';
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import { Dialog } from '@app/components/ui/Dialog';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { HostedSheet, type SheetContentProps } from '@app/components/ui/lazySheet/HostedSheet';
import { FieldError } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import { notify } from '@app/lib/notices';
import { tellDone } from '@app/lib/notices/tellDone';
import { useListMeta, useSale } from '@app/lib/userData/hooks';
import type { SaleRecord } from '@app/lib/userData/salesTable';
import NavigationService from '@app/navigation/NavigationService';
import { userDataReadyOrRefuse } from '@app/store/sync/pipeline';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import type { SaleEditPayload } from '.';
import { buildSaleChanges, initialEditForm, saleQtyLocked } from './saleForm';
import { SaleFormFields } from './SaleFormFields';
import { SaleHeading } from './SaleHeading';
import styles from './sales.module.css';
import { SaleSummaryLines } from './SaleSummaryLines';
import { useSaleForm } from './useSaleForm';

/**
 * Limits the stepper only. A recorded quantity above it, such as 1200, is not a change by itself
 * and stays as it is until the user edits it.
 */
const MAX_SALE_QTY = 999;

/** Corrects a recorded sale, deletes it, or takes it back. */
export default function SaleEditSheet(props: HostedSheetProps<SaleEditPayload>) {
  const { t } = useTranslation();
  return (
    <HostedSheet
      {...props}
      Content={Sale}
      accessibilityLabel={t('components.sale.editTitle')}
      testID="sale-edit-sheet"
    />
  );
}

function Sale({ request, close }: SheetContentProps<SaleEditPayload>) {
  const sale = useSale(request.saleClientId);
  // Only null counts as gone. Another empty result, such as undefined, renders nothing but leaves
  // the sheet open.
  const isGone = sale === null;
  // Returned or deleted here, it is gone before the sheet is.
  const isDone = useRef(false);
  // As an effect event it reads the current close without being a dependency, so the effect below
  // runs again only when isGone changes.
  const giveUp = useEffectEvent(() => {
    if (isDone.current) return;
    notify({ messageKey: 'toasts:sale.gone' });
    close();
  });
  useEffect(() => {
    if (isGone) giveUp();
  }, [isGone]);
  function finish(act: () => void) {
    if (isDone.current) return;
    // Set before the action runs, because deleting or returning the sale makes the record
    // disappear, and giveUp would then report it as gone. A ref takes effect at once, so a second
    // press is stopped even before the next render.
    isDone.current = true;
    act();
    close();
  }

  // Editor mounts only with a record at hand, which lets it take its initial state straight from
  // the sale.
  return sale && <Editor sale={sale} finish={finish} />;
}

interface EditorProps {
  /**
   * The live record, which can change while the sheet is open. Editor keeps its own first copy to
   * compare with.
   */
  sale: SaleRecord;
  /** Runs the action and closes the sheet. Further actions are ignored while it closes. */
  finish: (act: () => void) => void;
}

function Editor({ sale, finish }: EditorProps) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const text = (key: string) => t(`components.sale.${key}`);
  const displayCurrency = useAppState(({ loginReducer }) => loginReducer.currency.code);
  // The form is compared with the sale as it was when the sheet opened, so that changes of other devices aren't undone.
  const [before] = useState(sale);
  const state = useSaleForm(() => initialEditForm(sale, displayCurrency), { purchase: true });
  const { form, errors } = state;
  const list = useListMeta(sale.listId);
  const [isPicking, setPicking] = useState(false);
  const [isDeleting, setDeleting] = useState(false);
  const isLocked = saleQtyLocked(sale);
  // A locked sale counts as one copy in the purchase section and the summary, whatever the form
  // holds.
  const quantity = isLocked ? 1 : form.quantity;

  // Worked out anew on each render, with a key only for what the user has changed. If just the
  // venue is set to eBay, this is { venue: 'ebay' }, and an untouched form gives an empty object.
  const changes = buildSaleChanges(form, before);
  const isChanged = Object.keys(changes).length > 0;
  // Does nothing for an untouched form, because returnTo calls it whether or not something was
  // corrected.
  const sendChanges = () => {
    if (isChanged) dispatch(editSale(sale.clientId, changes));
  };

  // The second check is asked only when the first has passed, so being offline ends the attempt
  // before the user data is looked at.
  const canChange = () => onlineOrRefuse() && userDataReadyOrRefuse();
  // The confirmation is inside finish together with the action, so a repeated press neither acts
  // nor confirms a second time.
  const change = (act: () => void) =>
    finish(() => {
      act();
      tellDone();
    });

  // Validity comes first, so a form with faults stays open even when nothing was changed. A valid,
  // unchanged form just closes: there is nothing to send, hence no need to be online and no
  // confirmation.
  function save() {
    if (!state.isValid()) return;
    if (!isChanged) finish(() => {});
    else if (canChange()) change(sendChanges);
  }

  const returnTo = (listId: string) =>
    change(() => {
      // The copies come back with what was just corrected.
      sendChanges();
      // Has to follow the corrections, since it passes on nothing but the two ids.
      dispatch(returnSale(sale.clientId, listId));
    });

  // The copies go back to the list they were sold from if it can still be found. Otherwise the
  // picker opens, and its choice is handed to returnTo.
  function takeBack() {
    if (!state.isValid() || !canChange()) return;
    if (list) returnTo(list.id);
    else setPicking(true);
  }

  return (
    <div className={sheetStyles.content}>
      <SaleHeading title={text('editTitle')} itemId={sale.itemId} listId={sale.listId} />
      <SaleFormFields
        state={state}
        maxQuantity={MAX_SALE_QTY}
        isLocked={isLocked}
        storedCurrency={before.soldPriceCurrency}
      />
      <PurchaseSection
        form={form}
        change={state.change}
        wrong={errors.purchase}
        onCheck={(purchase) => state.setError({ purchase })}
        storedCurrency={before.purchasePriceCurrency}
        quantity={quantity}
        today={state.today}
      />
      <FieldError message={errors.invalid ? text('invalid') : null} />
      <SaleSummaryLines form={form} quantity={quantity} paid={formPurchase(form)} />
      <ActionRow>
        <Button mode="outlined" icon="keyboard-return" onPress={takeBack}>
          {text('returnToCollection')}
        </Button>
        <Button
          onPress={() => finish(() => void NavigationService.navigate('Card', { itemId: sale.itemId }))}
        >
          {text('viewCard')}
        </Button>
      </ActionRow>
      <ActionRow>
        <Button
          accessibilityLabel={text('deleteA11y')}
          className={styles.destructive}
          onPress={() => setDeleting(true)}
        >
          {t('buttons.delete')}
        </Button>
        <Button mode="contained" onPress={save}>
          {t('buttons.save')}
        </Button>
      </ActionRow>
      <ListPickerModal
        visible={isPicking}
        title={text('returnPickerTitle')}
        onHide={() => setPicking(false)}
        onSelect={returnTo}
      />
      <Dialog
        visible={isDeleting}
        onDismiss={() => setDeleting(false)}
        icon="delete-outline"
        destructive
        titleText={text('deleteTitle')}
        bodyText={text('deleteBody')}
        confirmText={t('buttons.delete')}
        confirm={() => canChange() && change(() => dispatch(deleteSale(sale.clientId)))}
      />
    </div>
  );
}
