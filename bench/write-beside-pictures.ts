// One collector saves a card while fifty others look through cards that nobody has looked at yet.
import type { Page } from 'playwright-core';
import { signUp } from '../e2e/support/account';
import { median, type Row } from './row';

const COLLECTORS = 50;

/** How long a write takes, in the middle of many. */
const timeWrites = (page: Page) =>
  page.evaluate(async () => {
    const { supabase, userData } = await backend();
    const { data } = await (await supabase()).auth.getSession();
    const fields = { name: 'Binder', description: null, image: null, is_public: true };
    const { id } = await userData.insertCollection(data.session!.user.id, fields);
    const times: number[] = [];
    for (let write = 0; write < 100; write++) {
      const copy = { item_id: 1, variant: 'n', condition: null, quantity: 1 };
      const start = performance.now();
      await userData.upsertCollectionItems(String(id), [{ ...copy, client_id: crypto.randomUUID() }]);
      times.push(performance.now() - start);
    }
    return times;
  });

/** Requests pictures until the returned function is called, which resolves with their number. */
async function lookThroughCards(address: string): Promise<() => Promise<number>> {
  const headers = { accept: 'application/json' };
  const found = await (await fetch(`${address}/desk/cards?find=a`, { headers })).json();
  let [{ id }] = found as [{ id: number }];
  let pictures = 0;
  let goesOn = true;
  const collectors = Array.from({ length: COLLECTORS }, async () => {
    while (goesOn) {
      const answer = await fetch(`${address}/stravo/storage/v1/object/public/assets/cards/${id++}.webp`);
      await answer.arrayBuffer();
      if (answer.ok) pictures++;
    }
  });
  return async () => {
    goesOn = false;
    await Promise.all(collectors);
    return pictures;
  };
}

export const row: Row = {
  name: 'Saving a card beside 50 who fetch pictures',
  against: 'saving it alone',
  unit: 'ms',
  good: 1.5,
  async measure({ address, browser }) {
    const page = await browser.newPage();
    await page.goto(`${address}/e2e/page/`);
    await signUp(page);
    // A first run warms up the page and the server.
    await timeWrites(page);
    const against = median(await timeWrites(page));
    const stop = await lookThroughCards(address);
    const measured = median(await timeWrites(page));
    const pictures = await stop();
    await page.close();
    if (pictures < COLLECTORS) throw new Error(`Only ${pictures} pictures came`);
    return { measured, against };
  },
};
