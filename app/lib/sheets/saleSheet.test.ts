/*
 * Checks that the sell and edit sheets share one request, and that closing by kind spares the
 * other kind.
 */
import { expect, test, vi } from 'vitest';
import {
  closeSaleSheet,
  getSaleSheetRequest,
  openSaleEditSheet,
  openSellSheet,
  subscribeSaleSheet,
} from './saleSheet';

test('a sheet that finishes closing leaves the one that was opened meanwhile', () => {
  const heard = vi.fn();
  subscribeSaleSheet(heard);
  openSaleEditSheet('a');
  const first = getSaleSheetRequest()!;
  openSaleEditSheet('a');
  expect(getSaleSheetRequest()!.seq).not.toBe(first.seq);
  openSellSheet('row', '1');
  closeSaleSheet('edit');
  expect(getSaleSheetRequest()).toMatchObject({ kind: 'sell', rowClientId: 'row', listId: '1' });
  closeSaleSheet();
  closeSaleSheet();
  expect(getSaleSheetRequest()).toBeNull();
  // Three openings and one close; closing 'edit' and the second plain close change nothing, so
  // they aren't heard.
  expect(heard).toHaveBeenCalledTimes(4);
});
