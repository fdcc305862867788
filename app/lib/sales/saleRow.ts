/** A line of the sold log: the sale, its card and its money. */
import type { ProductType } from '@app/lib/catalog/queries';
import type { CategoryId } from '@app/lib/catalog/regions';
import type { SaleJoinRow } from '@app/lib/userData/joins';
import type { SaleRecord } from '@app/lib/userData/salesTable';
import type { ToUsd } from '@app/lib/userData/valuation';
import { saleMoney, type SaleMoney } from './saleMoney';

export { holdDaysOf, saleMoney, type SaleMoney, type SaleMoneyInput } from './saleMoney';

export interface SaleRow extends SaleMoney {
  sale: SaleRecord;
  /** False when the catalogue no longer has the card, so that nothing more is known of it. */
  inCatalog: boolean;
  name: string | null;
  number: string | null;
  setId: number | null;
  setName: string | null;
  categoryId: CategoryId | null;
  productType: ProductType;
  image: { image: string | null } | null;
}

export const saleRowOf = ({ sale, catalog }: SaleJoinRow, toUsd: ToUsd): SaleRow => ({
  ...saleMoney(sale, toUsd),
  sale,
  inCatalog: catalog !== null,
  name: catalog?.name ?? null,
  number: catalog?.number ?? null,
  setId: catalog?.setId ?? null,
  setName: catalog?.setName ?? null,
  categoryId: catalog?.categoryId ?? null,
  productType: catalog?.productType ?? 1,
  image: catalog && { image: catalog.image },
});
