/*
 * Sells copies of one collection entry from a sheet. Sell follows the live row and closes the
 * sheet with a notice when the row has gone or is now in another list. Editor holds the form, caps
 * its quantity by what the row still has and hands the finished data up. Sell accepts the first
 * such call, records the sale and closes the sheet.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import type { SellData } from '@app/actions/collectionActions';
import { sellRow } from '@app/actions/saleActions';
import { sheetStyles } from '@app/components/entry/sheetPieces';
import { Button } from '@app/components/ui/Button';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { HostedSheet, type SheetContentProps } from '@app/components/ui/lazySheet/HostedSheet';
import { FieldError } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { onlineOrRefuse } from '@app/lib/network';
import { notify } from '@app/lib/notices';
import { tellDone } from '@app/lib/notices/tellDone';
import { useRow } from '@app/lib/userData/hooks';
import type { CollectionRow } from '@app/lib/userData/records';
import { resolveAlias } from '@app/store/sync/keys';
import { userDataReadyOrRefuse } from '@app/store/sync/pipeline';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import type { SellPayload } from '.';
import { buildSellData, initialSellForm, saleQtyLocked } from './saleForm';
import { SaleFormFields } from './SaleFormFields';
import { SaleHeading } from './SaleHeading';
import { SaleSummaryLines } from './SaleSummaryLines';
import { useSaleForm } from './useSaleForm';

/** Records that copies of one entry were sold. */
export default function SellSheet(props: HostedSheetProps<SellPayload>) {
  const { t } = useTranslation();
  return (
    <HostedSheet
      {...props}
      Content={Sell}
      accessibilityLabel={t('components.sale.sellTitle')}
      testID="sell-sheet"
    />
  );
}

function Sell({ request, close }: SheetContentProps<SellPayload>) {
  const dispatch = useAppDispatch();
  const row = useRow(request.rowClientId);
  const aliases = useAppState(({ tempReducer }) => tempReducer.idAliases);
  // Both ids go through the alias table, so that two ids of the same list compare as equal. A
  // plain comparison could take the row for moved when only the id of its list was replaced.
  const isThere = row && resolveAlias(aliases, row.listId) === resolveAlias(aliases, request.listId);

  // Selling the last copy removes the entry, which is no reason to tell that it has gone.
  const isSold = useRef(false);
  // Reads the current close without making the effect below depend on it.
  const giveUp = useEffectEvent(() => {
    if (isSold.current) return;
    notify({ messageKey: 'toasts:collection.rowGone' });
    close();
  });
  // Runs after the first render too, so a sheet opened for a row that isn't there closes at once.
  useEffect(() => {
    if (!isThere) giveUp();
  }, [isThere]);

  function sell(data: SellData) {
    if (isSold.current) return;
    // Set before the dispatch, so that giveUp stays quiet if the row disappears with the sale.
    // Being a ref, it also stops a second press that comes before the next render.
    isSold.current = true;
    dispatch(sellRow(data));
    close();
    tellDone();
  }

  return isThere && <Editor row={row} onSell={sell} />;
}

interface EditorProps {
  /**
   * The live row, so its quantity can fall while the form is open.
   */
  row: CollectionRow;
  /** Called for every press of the button, so it has to ignore repeated ones. */
  onSell: (data: SellData) => void;
}

function Editor({ row, onSell }: EditorProps) {
  const { t } = useTranslation();
  const displayCurrency = useAppState(({ loginReducer }) => loginReducer.currency.code);
  // No purchase fields are shown here, so none are checked. The summary takes the purchase price
  // from the row itself.
  const state = useSaleForm((today) => initialSellForm(row, { displayCurrency, today }), { purchase: false });
  // A copy with a certificate is sold singly: even an entry with a quantity of 3 is sold as 1.
  const isLocked = saleQtyLocked(row);
  // Another device may have taken copies away.
  const form = { ...state.form, quantity: isLocked ? 1 : Math.min(state.form.quantity, row.quantity) };

  // Sends the capped form, not the raw state: if 4 copies were chosen and the row has since fallen
  // to 2, then 2 are sold.
  function save() {
    // The checks stop at the first that fails, so connection and user data are looked at only once
    // the form is valid.
    if (state.isValid() && onlineOrRefuse() && userDataReadyOrRefuse()) onSell(buildSellData(form, row));
  }

  return (
    <div className={sheetStyles.content}>
      <SaleHeading title={t('components.sale.sellTitle')} itemId={row.itemId} listId={row.listId} />
      <SaleFormFields state={{ ...state, form }} maxQuantity={row.quantity} showsMax isLocked={isLocked} />
      <FieldError message={state.errors.invalid ? t('components.sale.invalid') : null} />
      <SaleSummaryLines form={form} quantity={form.quantity} paid={row} />
      <Button mode="contained" onPress={save}>
        {t('buttons.save')}
      </Button>
    </div>
  );
}
