import { closeFilterSheet, getFilterSheetRequest, useFilterSheetRequest } from '@app/lib/sheets/filter';
import { lazySheet } from '@app/components/ui/lazySheet';

/** The one filter sheet of all card lists. */
export const FilterSheetHost = lazySheet(
  { useRequest: useFilterSheetRequest, get: getFilterSheetRequest, close: closeFilterSheet },
  () => import('./FilterSheet'),
);
