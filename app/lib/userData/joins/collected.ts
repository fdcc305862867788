import { speciesOfDexId } from '@app/lib/pokedex/dexIds';
import { runJoin } from './run';

/** Copies that came into the collection at one time. */
export interface AdditionRow {
  /** The backend's time; null until it has confirmed them. */
  at: string | null;
  qty: number;
}

/** The numbers of copies that were added at each time, without sealed products. */
export function fetchMonthlyAdditions(
  listId: string | null,
  { setId = null }: { setId?: number | null } = {},
): Promise<AdditionRow[]> {
  const parameters = [listId === null ? null : Number(listId), setId].filter((value) => value !== null);
  return runJoin<AdditionRow[]>(
    () => [],
    (reader) =>
      reader.all<AdditionRow>(
        `SELECT ci.created_at AS at, SUM(ci.quantity) AS qty
         FROM main.collection_items ci LEFT JOIN cat.items i ON i.id = ci.item_id
         WHERE i.product_type IS NOT 2
           ${listId === null ? '' : 'AND ci.collection_id = ?'} ${setId === null ? '' : 'AND i.set_id = ?'}
         GROUP BY ci.created_at`,
        parameters,
      ),
  );
}

/** The national numbers of all species of which any list holds a card. */
export const fetchDexCollectedSpecies = (): Promise<ReadonlySet<number>> =>
  runJoin<ReadonlySet<number>>(
    () => new Set(),
    async (reader) => {
      const ids = await reader.all<{ dex: string | number }>(
        `SELECT DISTINCT je.value AS dex FROM (
           SELECT dex_number FROM cat.items
           WHERE id IN (SELECT DISTINCT item_id FROM main.collection_items) AND product_type = 1
             AND dex_number IS NOT NULL AND json_valid(dex_number)
         ) i, json_each(i.dex_number) je`,
      );
      return new Set(ids.map(({ dex }) => speciesOfDexId(String(dex))).filter((species) => species !== null));
    },
  );
