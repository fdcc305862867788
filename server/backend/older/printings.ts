/** The printings of copies that come from an older account, which had other codes for them. */
import { printingFor } from '@formats/v3PrintingCodes';
import type { CardService } from '../../catalog/index.ts';
import type { Database, Transaction } from '../database.ts';

interface Translation {
  item: number;
  /** As the older account has it; null where it never said. */
  older: string | null;
  printing: string;
}

/** Whatever of an older account's printings is called differently today. */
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

/** Past days are told anew as well: what the copies were worth then was never known. */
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
