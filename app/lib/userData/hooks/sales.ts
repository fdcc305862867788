import { salesVersion } from '../changes';
import { getSale, hasSales } from '../reads';
import type { SaleRecord } from '../salesTable';
import { useSnapshot } from './snapshots';

/** Null asks for all lists. */
export const useHasSales = (listId: string | null): boolean =>
  useSnapshot(
    { key: `hasSales:${listId ?? '*'}`, version: salesVersion, read: () => hasSales(listId) },
    false,
  );

export const useSale = (clientId: string | null | undefined): SaleRecord | null =>
  useSnapshot(
    clientId
      ? { key: `sale:${clientId}`, version: salesVersion, read: () => getSale(clientId) ?? null }
      : null,
    null,
  );
