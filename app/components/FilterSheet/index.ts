import {
  closeFilterSheet,
  getFilterSheetRequest,
  useFilterSheetRequest,
} from '@app/components/CardList/filterSheetRequest';
import { lazySheet } from '@app/components/lazySheet';

/** The one filter sheet of all card lists. */
export const FilterSheetHost = lazySheet(
  { useRequest: useFilterSheetRequest, get: getFilterSheetRequest, close: closeFilterSheet },
  () => import('./FilterSheet'),
);
