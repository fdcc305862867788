/*
 * Loads sales joined with the catalogue and turns each into a row with `toUsd`, again whenever the
 * sales, the catalogue or the exchange rates have moved.
 */
import { useAnyCatalogVersion } from '@app/lib/catalog/hooks';
import { toUsd, useFxVersion } from '@app/lib/currency';
import { saleRowOf, type SaleRow } from '@app/lib/sales/saleRow';
import { salesVersion } from '../changes';
import { fetchSaleRows } from '../joins';
import { useJoin, useUserDataVersion } from './join';
import { useNamed, type Reloadable } from './scope';

const NO_ROWS: readonly SaleRow[] = [];

/** The sold log of a list, or of all lists, newest first. */
export function useSaleRows(
  listId: string | null,
  { enabled = true }: { enabled?: boolean } = {},
): Reloadable<'rows', readonly SaleRow[] | null> {
  // While disabled the version is a constant, so new sales don't draw the component again.
  const version = useUserDataVersion(() => (enabled ? salesVersion() : 'off'));
  const catalogVersion = useAnyCatalogVersion();
  const fxVersion = useFxVersion();
  const answer = useJoin<readonly SaleRow[] | null>({
    // A null answer is passed on as null, which callers can tell from an empty log.
    load: async () => (await fetchSaleRows(listId))?.map((row) => saleRowOf(row, toUsd)) ?? null,
    empty: NO_ROWS,
    about: [listId],
    versions: [version, catalogVersion, fxVersion],
    enabled,
  });
  return useNamed('rows', answer);
}
