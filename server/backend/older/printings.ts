/** Translates the older generation's codes for printings, for copies that were imported from it. */
import { printingFor } from '@formats/v3PrintingCodes';
import type { CardService } from '../../catalog/index.ts';
import type { Database, Transaction } from '../database.ts';

interface Translation {
  item: number;
  /** The older code; null when the copy had none. */
  older: string | null;
  printing: string;
}

/** The older account's cards whose printing has another code today. */
export async function translationsFor(
  uid: string,
  database: Database,
  placesOf: CardService['placesOf'],
): Promise<Translation[]> {
  const { rows } = await database.query<Omit<Translation, 'printing'>>(
    `select distinct (card ->> 'id')::float8 as item, card ->> 'printing' as older
     from private.older_accounts, jsonb_array_elements(content -> 'lists') as list,
       jsonb_array_elements(list -> 'cards') as card
     where uid = $1 and card ->> 'id' is not null`,
    [uid],
  );
  const cards = await placesOf(rows.map(({ item }) => item));
  return rows.flatMap((row, index) => {
    const card = cards[index];
    const printing = card && printingFor(card.printings, row.older ?? 'no');
    return printing && printing !== row.older ? [{ ...row, printing }] : [];
  });
}

/**
 * Corrects the printings of imported copies. Their earlier states are corrected too, so that past days get a value as
 * well.
 */
export async function translateCopies(
  transaction: Transaction,
  uid: string,
  translations: readonly Translation[],
): Promise<void> {
  for (const [table, condition] of [
    ['collection_items', 'and copy.deleted_at is null'],
    ['collection_items_before', ''],
  ]) {
    await transaction.query(
      `update public.${table} as copy set variant = printing
       from jsonb_to_recordset($2) as _ (item bigint, older text, printing text), public.users as owner
       where firebase_uid = $1 and user_id = owner.id and item_id = item and variant is not distinct from older
         ${condition}`,
      [uid, JSON.stringify(translations)],
    );
  }
  await transaction.query(
    'update private.older_accounts set are_printings_translated = true where uid = $1',
    [uid],
  );
}
