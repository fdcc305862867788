/*
 * Answers questions about sales while a component draws, from shared snapshots that are read again
 * only when `salesVersion` has moved.
 */
import { salesVersion } from '../changes';
import { getSale, hasSales } from '../reads';
import type { SaleRecord } from '../salesTable';
import { about, useCachedSnapshot } from './snapshots';

/** Null asks for all lists. */
export const useHasSales = (listId: string | null): boolean =>
  useCachedSnapshot(
    { key: `hasSales:${listId ?? '*'}`, version: salesVersion, read: () => hasSales(listId) },
    false,
  );

/**
 * The final `?? null` turns the undefined of a missing id into null.
 */
export const useSale = (clientId: string | null | undefined): SaleRecord | null =>
  useCachedSnapshot(about('sale', clientId, salesVersion, getSale), undefined) ?? null;
