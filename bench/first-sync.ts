// A phone that gets a large collection from the backend for the first time.
import type { Page } from 'playwright-core';
import { PASSWORD, signUp } from '../e2e/support/account';
import type { KeysetPosition } from '@app/store/sync/cursor';
import { phonePage, type Bench, type Row } from './row';

const LISTS = 10;
const ROWS_A_LIST = 2000;

/** Creates an account with 20,000 cards and returns its e-mail address. */
async function newCollector({ address, browser }: Bench): Promise<string> {
  const page = await browser.newPage();
  await page.goto(`${address}/e2e/page/`);
  const email = await signUp(page);
  await fillAccount(page);
  await page.close();
  return email;
}

/** Gives the account that is signed in on the page the cards 1 to 20,000, in ten lists. */
export const fillAccount = (page: Page): Promise<void> =>
  page.evaluate(
    async ([lists, rows]) => {
      const { supabase, userData } = await backend();
      const { data } = await (await supabase()).auth.getSession();
      const userId = data.session!.user.id;
      for (let list = 0; list < lists; list++) {
        const fields = { name: `List ${list}`, description: null, image: null, is_public: true };
        const { id } = await userData.insertCollection(userId, fields);
        const copies = Array.from({ length: rows }, (_, place) => ({
          client_id: crypto.randomUUID(),
          item_id: list * rows + place + 1,
          variant: 'n',
          condition: 'NM',
          quantity: 1,
        }));
        await userData.upsertCollectionItems(String(id), copies);
      }
    },
    [LISTS, ROWS_A_LIST] as const,
  );

export const row: Row = {
  name: 'A first sync of 20,000 copies',
  against: 'fetching them',
  unit: 'ms',
  good: 3,
  async measure(bench) {
    const email = await newCollector(bench);
    const { page } = await phonePage(bench);
    await page.goto(`${bench.address}/e2e/page/`);
    const found = await page.evaluate(
      async ([email, password]) => {
        const { isReady, localState, signIn } = await collector();
        const { supabase, userData } = await backend();
        const { data } = await (await supabase()).auth.signInWithPassword({ email, password });

        let start = performance.now();
        for (let after: KeysetPosition | null = null; ;) {
          const rows: { updated_at: string; id: number }[] = await userData.fetchItemPage(
            'collection_items',
            data.user!.id,
            null,
            after,
          );
          if (rows.length === 0) break;
          const { updated_at: updatedAt, id } = rows.at(-1)!;
          after = { updatedAt, id };
        }
        const against = performance.now() - start;

        start = performance.now();
        await signIn(email, password);
        while (!isReady()) await new Promise((resolve) => setTimeout(resolve, 10));
        const measured = performance.now() - start;
        return { measured, against, copies: Object.keys(localState()).length };
      },
      [email, PASSWORD] as const,
    );
    await page.context().close();
    if (found.copies !== LISTS * (ROWS_A_LIST + 1)) throw new Error(`Only ${found.copies} things came`);
    return found;
  },
};
