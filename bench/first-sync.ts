// A phone that gets a large collection from the backend for the first time.
import type { Page } from 'playwright-core';
import { PASSWORD, signUp } from '../e2e/support/account';
import { becomeCollector, signInOnNewPhone } from '../e2e/support/collector';
import type { KeysetPosition } from '@app/store/sync/cursor';
import { median, phonePage, withPageOnDisk, type Bench, type Row } from './row';

/**
 * Ten lists of 2,000 rows hold 20,000 copies, one of each card. Card numbers, the catalogue below
 * and the check after the sync all derive from these constants.
 */
const LISTS = 10;
const ROWS_A_LIST = 2000;
const CARDS = LISTS * ROWS_A_LIST;

/** Creates an account with 20,000 cards and returns its e-mail address. */
async function newCollector({ address, browser }: Bench): Promise<string> {
  const page = await browser.newPage();
  await page.goto(`${address}/e2e/page/`);
  const email = await signUp(page);
  await fillAccount(page);
  await page.close();
  return email;
}

/** Gives the account that is signed in on the page the cards 1 to 20,000 in ten lists, and again in the next ten. */
export const fillAccount = (page: Page, lists = LISTS): Promise<void> =>
  page.evaluate(
    async ([lists, rows, cards]) => {
      // Needs a page whose backend client is already signed in, since the user id comes from its
      // session.
      const { supabase, userData } = await backend();
      const { data } = await (await supabase()).auth.getSession();
      const userId = data.session!.user.id;
      for (let list = 0; list < lists; list++) {
        const fields = { name: `List ${list}`, description: null, image: null, is_public: true };
        const { id } = await userData.insertCollection(userId, fields);
        // Card numbers run on from list to list and wrap after the last card. The last place of
        // list 9 gives 19,999 % 20,000 + 1 = 20,000, and the first place of list 10 gives 20,000 %
        // 20,000 + 1 = 1.
        const copies = Array.from({ length: rows }, (_, place) => ({
          client_id: crypto.randomUUID(),
          item_id: ((list * rows + place) % cards) + 1,
          variant: 'n',
          condition: 'NM',
          quantity: 1,
        }));
        await userData.upsertCollectionItems(String(id), copies);
      }
    },
    [lists, ROWS_A_LIST, CARDS] as const,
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
        // Signing in here comes before the clock starts, so the baseline holds nothing but the
        // fetching of pages.
        const { data } = await (await supabase()).auth.signInWithPassword({ email, password });

        let start = performance.now();
        // Each page starts after the last row of the page before. The position holds the id beside
        // the time, so that rows with an equal time can still be told apart. The loop ends with an
        // empty page, which costs one request more than the pages with rows.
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

        // Unlike the baseline, this span includes signing in, and it ends when the collection
        // reports that it is ready, which is checked every 10 ms.
        start = performance.now();
        await signIn(email, password);
        while (!isReady()) await new Promise((resolve) => setTimeout(resolve, 10));
        const measured = performance.now() - start;
        return { measured, against, copies: Object.keys(localState()).length };
      },
      [email, PASSWORD] as const,
    );
    await page.context().close();
    // Local state holds an entry for each list as well as for each copy: 10 * (2,000 + 1) =
    // 20,010. Another count means that the time belongs to a different amount of work, so the row
    // fails.
    if (found.copies !== LISTS * (ROWS_A_LIST + 1)) throw new Error(`Only ${found.copies} things came`);
    return found;
  },
};

/** Each card is worth a dollar. */
const CATALOGUE = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${CARDS})
  INSERT INTO items (id, category_id, name, variants, rarity, product_type, active)
    SELECT i, 3, 'Card ' || i, '["n"]', 'Common', 1, 1 FROM n;
  INSERT INTO values_variants (item_id, variant_code, tcgp_market) SELECT id, 'n', 1 FROM items;`;

export const value: Row = {
  name: 'The value of 100,000 copies after a first sync',
  against: 'reading it once',
  unit: 'ms',
  good: 5,
  async measure(bench) {
    const { address, browser } = bench;
    const former = await browser.newPage();
    const collector = await becomeCollector(former, address, CATALOGUE);
    // Fifty lists of 2,000 rows are 100,000 copies, five of each card. At a dollar each they make
    // the total that the measurement waits for.
    await fillAccount(former, 5 * LISTS);
    await former.close();

    const measure = async (page: Page) => {
      await signInOnNewPhone(page, address, CATALOGUE, collector);
      await page.getByRole('button', { name: 'Sign in with Email' }).tap();
      const measured = await page.evaluate(async () => {
        const frame = () => new Promise(requestAnimationFrame);
        const isSyncing = () => app.store.getState().tempReducer.syncing;
        // Waits for the sync to begin before waiting for its end. Without this loop the next one
        // could stop at once, before any copy had arrived.
        while (!isSyncing()) await frame();
        while (isSyncing()) await frame();
        const start = performance.now();
        // The label must match the full sum, so a total of just some of the copies doesn't stop
        // the clock.
        while (!document.querySelector('[aria-label="Total Value: $100,000"]')) await frame();
        return performance.now() - start;
      });

      // The baseline runs in the same browser page after the app has synced, so it reads the
      // values of the same collection from what is stored on the device.
      await page.goto(`${address}/e2e/page/`);
      const against = await page.evaluate(async () => {
        const { joins } = await collection();
        const times: number[] = [];
        for (let round = 0; round < 6; round++) {
          const start = performance.now();
          await joins.fetchUserListValues('all');
          // The first round is ignored, since it also opens the databases.
          if (round > 0) times.push(performance.now() - start);
        }
        return times;
      });
      return { measured, against: median(against) };
    };
    return withPageOnDisk(bench, measure, { serviceWorkers: 'block' });
  },
};
