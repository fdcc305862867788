import type { Parameters, ResidentDatabase } from '@platform/sqlite';
import type { VariantCounts } from './records';

/**
 * Item id → number of copies of each printing, over the rows that the condition names, added to `counts`. They come as
 * three texts: twenty thousand rows, summed up by SQLite and handed over one by one, take ten times as long.
 */
export function countCopies(
  database: ResidentDatabase,
  condition: string,
  parameters: Parameters,
  counts = new Map<string, VariantCounts>(),
): Map<string, VariantCounts> {
  const columns = database.first<Record<'items' | 'variants' | 'quantities', string>>(
    `SELECT json_group_array(item_id) AS items, json_group_array(variant) AS variants,
       json_group_array(quantity) AS quantities FROM collection_items WHERE ${condition}`,
    parameters,
  )!;
  const items = JSON.parse(columns.items) as number[];
  const variants = JSON.parse(columns.variants) as string[];
  const quantities = JSON.parse(columns.quantities) as number[];

  for (let row = 0; row < items.length; row++) {
    const id = String(items[row]);
    let ofItem = counts.get(id);
    if (!ofItem) counts.set(id, (ofItem = {}));
    const variant = variants[row]!;
    ofItem[variant] = (ofItem[variant] ?? 0) + quantities[row]!;
  }
  return counts;
}
