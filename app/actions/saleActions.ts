/** Commands for sold copies, which workers carry out. */
import type {
  DeleteSaleCommand,
  EditSaleCommand,
  ReturnSaleCommand,
  SaleChanges,
  SellData,
  SellRowCommand,
} from './commandTypes';

export const sellRow = (data: SellData): SellRowCommand => ({ type: 'SELL_ROW_SAGA', data });

export const editSale = (clientId: string, changes: SaleChanges): EditSaleCommand => ({
  type: 'EDIT_SALE_SAGA',
  clientId,
  changes,
});

/** Puts the copies back into a list, as an entry of their own. */
export const returnSale = (clientId: string, listId: string): ReturnSaleCommand => ({
  type: 'RETURN_SALE_SAGA',
  clientId,
  listId,
});

export const deleteSale = (clientId: string): DeleteSaleCommand => ({ type: 'DELETE_SALE_SAGA', clientId });
