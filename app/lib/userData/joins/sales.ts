/*
 * Reads sales along with what the catalogue knows of the items sold. One query joins the two
 * databases through runJoin, and each raw row is then split into the sale itself and its catalogue
 * part.
 */
import { asCategory, type ProductType } from '@app/lib/catalog/queries';
import type { CategoryId } from '@app/lib/catalog/regions';
import { SALE_COLUMN_NAMES, toSaleValue, type SaleRecord } from '../salesTable';
import type { StoredSale } from '../storedRows';
import { productTypeOf } from './groups';
import { runJoin } from './run';

export interface SaleJoinRow {
  sale: SaleRecord;
  /** Null when the catalogue doesn't know the item. */
  catalog: {
    name: string;
    number: string | null;
    image: string | null;
    setId: number | null;
    setName: string | null;
    categoryId: CategoryId;
    productType: ProductType;
  } | null;
}

/**
 * The catalogue's columns carry a `cat_` prefix so that they can't overwrite the sale's own
 * columns in the row object.
 */
interface RawSale extends StoredSale {
  cat_id: number | null;
  cat_name: string | null;
  cat_number: string | null;
  cat_image: string | null;
  cat_set_id: number | null;
  cat_set_name: string | null;
  cat_category_id: number | null;
  cat_product_type: number | null;
}

/** The sales from a list, or all of them, newest first; null while there is no catalogue. */
export const fetchSaleRows = (listId: string | null): Promise<SaleJoinRow[] | null> =>
  runJoin<SaleJoinRow[] | null>(
    () => null,
    async (reader) => {
      // The left joins keep sales of items that the catalogue lacks. Unlike the joins on owned
      // copies, this one doesn't ask for `active = 1`, so an item that was delisted after its sale
      // still has its name and image.
      const sales = await reader.all<RawSale>(
        `SELECT ${SALE_COLUMN_NAMES.map((column) => `s.${column}`).join(', ')},
           i.id AS cat_id, i.name AS cat_name, i.number AS cat_number, i.image AS cat_image,
           i.set_id AS cat_set_id, st.name AS cat_set_name, i.category_id AS cat_category_id,
           i.product_type AS cat_product_type
         FROM main.sales s LEFT JOIN cat.items i ON i.id = s.item_id LEFT JOIN cat.sets st ON st.id = i.set_id
         ${listId === null ? '' : 'WHERE s.collection_id = ?'} ORDER BY s.sold_date DESC, s.local_id DESC`,
        listId === null ? [] : [Number(listId)],
      );
      return sales.map((sale) => ({ sale: toSaleValue(sale), catalog: catalogOf(sale) }));
    },
  );

/**
 * The item's id tells whether the join found it, as the other columns may be null for a known item
 * too.
 */
const catalogOf = (sale: RawSale): SaleJoinRow['catalog'] =>
  sale.cat_id === null
    ? null
    : {
        name: sale.cat_name ?? '',
        number: sale.cat_number,
        image: sale.cat_image,
        setId: sale.cat_set_id,
        setName: sale.cat_set_name,
        categoryId: asCategory(sale.cat_category_id),
        productType: productTypeOf(sale.cat_product_type),
      };
