// Two collectors meet: one finds the other, follows them and reads what they have added.
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { expectAccessible } from '../support/accessibility';
import { signUp } from '../support/account';
import { startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

const address = inject('address');

const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO items (id, category_id, name, product_type, variants)
    VALUES (1, 3, 'Pikachu', 1, '["n"]'), (2, 3, 'Eevee', 1, '["n"]'), (3, 3, 'Mew', 1, '["n"]');`;

const phones = phonesForThisFile();

/**
 * A collector who uses the app itself, with the three cards of CARDS on the phone. Each call opens
 * its own phone.
 */
async function collector(): Promise<Page> {
  const page = await phones.open();
  page.setDefaultTimeout(60_000);
  await startCollecting(page, address, CARDS);
  return page;
}

/** Somebody else, of whom the app sees only what the backend tells. */
async function otherCollector() {
  const page = await phones.open();
  await page.goto(`${address}/e2e/page/`);
  await signUp(page);
  const username = `ben${Math.floor(Math.random() * 1e9)}`;
  // Does in one go what the app would do on its screens: sets the name, finds the user's id and
  // makes a public list. The id comes back as a string, which is the form in which collect hands
  // it on.
  const { id, listId } = await page.evaluate(async (username) => {
    const { invokeFunction, supabase, userData } = await backend();
    await invokeFunction('set-username', { username });
    const { data } = await (await supabase()).auth.getUser();
    const fields = { name: 'Binder', description: null, image: null, is_public: true };
    const { id } = data.user!;
    return { id, listId: String((await userData.insertCollection(id, fields)).id) };
  }, username);
  return {
    username,
    id,
    /** Adds one copy of each card, worth enough for the feed. Other collectors can read of them when this resolves. */
    async collect(cards: number) {
      await page.evaluate(
        async ([listId, cards]) => {
          // The item ids run from 1 to the number of cards. Only 1 to 3 are in CARDS, so of 800
          // cards the reader's phone knows Pikachu, Eevee and Mew, and the test opens one of
          // these.
          const rows = Array.from({ length: cards }, (_, index) => ({
            client_id: crypto.randomUUID(),
            item_id: index + 1,
            variant: 'n',
            condition: 'NM' as const,
            quantity: 1,
            custom_value: 150,
          }));
          await (await backend()).userData.upsertCollectionItems(listId, rows);
        },
        [listId, cards] as const,
      );
      // stats may be null, which gives undefined here and lets the poll go on.
      const counted = () =>
        page.evaluate(async (p_user_id) => {
          const client = await (await backend()).supabase();
          const { data } = await client.rpc('get_profile_by_id', { p_user_id });
          return (data as { profile: { stats: { cards: number } | null } }).profile.stats?.cards;
        }, id);
      // The total on the profile is compared with the number of this call, so collect fits an
      // account that has no cards yet; a second call would wait for a total that is already
      // exceeded.
      await expect.poll(counted).toBe(cards);
    },
  };
}

test('who follows a collector reads at once what they have added, a whole collection in a few entries', async () => {
  // The two don't depend on each other until the search, so they are set up at the same time.
  const [page, other] = await Promise.all([collector(), otherCollector()]);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const tab = (name: string) => page.getByRole('tab', { name, exact: true });
  // The cards are added before anybody follows, so the feed has to show what happened earlier and
  // not only what comes after the tap on Follow.
  await other.collect(800);

  // The page loads again, now with the product's own first screens.
  await page.goto(address);
  await tab('Community').tap();
  await page.getByText('0 followers').waitFor();
  await expectAccessible(page);
  await tab('Feed').tap();
  await page.getByText('Nothing in your feed yet').waitFor();
  await button('Find Collectors').tap();
  await button('Search collectors').tap();
  await page.getByRole('searchbox').fill(`@${other.username}`);
  // It is enough that the text is in the document; it needn't be visible. The random number in the
  // name is why one collector is expected.
  await page.getByText('Collectors: 1', { exact: true }).waitFor({ state: 'attached' });
  const follow = page.getByTestId(`follow-button-${other.id}`);
  await follow.tap();
  await follow.getByText('Following').waitFor();
  await button('Back').tap();

  await tab('Feed').tap();
  await page.getByText(`@${other.username} added 800 cards`).waitFor();
  // Each of the 800 cards is worth 150, yet only three get an entry of their own. The others are
  // summed up in the entry that names all 800.
  await expect.poll(() => page.getByText(`@${other.username} added a high-value card`).count()).toBe(3);
  // count doesn't wait, but the poll above has already seen the entries arrive. Fewer than 8
  // articles means that the feed doesn't grow with the number of cards.
  expect(await page.getByRole('article').count()).toBeLessThan(8);
  await button(/Show the cards$/).tap();
  await page.getByTestId('digest-sheet').getByRole('button', { name: 'Eevee' }).tap();
  await page.getByRole('heading', { level: 1, name: 'Eevee' }).waitFor();
}, 240_000);

test('the community goes on with what there is when a part of it fails or has gone', async () => {
  const page = await collector();
  // The answers below are made up around these two: ash is followed, gary is not, and which of
  // them appears tells which answer the screen is showing.
  const ash = { userId: crypto.randomUUID(), username: 'ash', viewerFollows: true };
  const gary = { userId: crypto.randomUUID(), username: 'gary', viewerFollows: false };
  let isGlobalDown = false;
  // Global names gary and the other scope names ash. The flag is read at each request, so the same
  // route can start to fail for Global alone.
  await page.route('**/rpc/get_leaderboard', (route) => {
    const isGlobal = route.request().postDataJSON().p_scope === 'global';
    if (isGlobal && isGlobalDown) return route.abort();
    return route.fulfill({ json: { entries: [{ rank: 1, user: isGlobal ? gary : ash, metric: 7 }] } });
  });
  await page.route('**/rpc/get_feed', (route) => {
    // A request without a cursor gets gary's event with id 2 and a cursor to go on. The next one
    // gets ash's event with id 1 and null, which ends the feed.
    const isFirst = !route.request().postDataJSON().p_cursor;
    const at = new Date().toISOString();
    const event = { id: isFirst ? 2 : 1, at, kind: 'milestone', data: { stepUsd: 100 } };
    const next = isFirst ? { at, id: 2 } : null;
    return route.fulfill({ json: { items: [{ ...event, user: isFirst ? gary : ash }], next } });
  });
  const tab = (name: string) => page.getByRole('tab', { name, exact: true });
  const ranked = (name: string) => page.getByRole('button', { name: `Rank 1, ${name}, 7` }).first();

  await page.goto(address);
  await tab('Community').tap();
  await ranked('gary').waitFor();
  await tab('Friends').tap();
  await ranked('ash').waitFor();
  // Global worked before and fails from now on. The error must stay in that tab: Friends still has
  // to show ash afterwards.
  isGlobalDown = true;
  await tab('Global').tap();
  await page.getByText("Couldn't load this").waitFor();
  await tab('Friends').tap();
  await ranked('ash').waitFor();

  // The newest events are by somebody whom the user doesn't follow any more.
  await tab('Feed').tap();
  // The first page holds nothing but gary's event, which isn't for this user. The feed has to go
  // on to the second page by itself, since the test doesn't scroll, to reach ash.
  await page.getByText(/^@ash's collection passed/).waitFor();
});

test('a page of followers that fails is asked for once, and again when the user comes back to the end', async () => {
  const page = await collector();
  // Fifty people from the given number on: 100 gives ash100 to ash149, and 149 gives ash149 to
  // ash198. The second page thus begins with the person who ends the first.
  const people = (from: number) =>
    Array.from({ length: 50 }, (_, number) => ({
      userId: `${from + number}`,
      username: `ash${from + number}`,
    }));
  // Counts only requests with a cursor, that is, for the second page. The first of them is broken
  // off and the next one answered.
  let asked = 0;
  await page.route('**/rpc/get_follow_list', (route) => {
    const { p_cursor } = route.request().postDataJSON();
    if (!p_cursor) return route.fulfill({ json: { users: people(100), next: 'more' } });
    return ++asked === 1 ? route.abort() : route.fulfill({ json: { users: people(149), next: null } });
  });
  await page.waitForFunction(() => app.navigate('FriendsList', { userId: 'somebody', kind: 'following' }));
  const row = (name: string) => page.getByRole('button', { name, exact: true });
  await row('ash100').waitFor();

  // Filtered by its text, because other screens may have an element with the same test id.
  const list = page.getByTestId('rows').filter({ hasText: 'ash' });
  const scroll = async (to: 'start' | 'end') => {
    // The wheel turns whatever is under the mouse, so the pointer has to be over the list first.
    await list.hover();
    await page.mouse.wheel(0, to === 'end' ? 9000 : -9000);
  };
  // Starts to listen before the list is scrolled; the request could otherwise fail unheard and the
  // wait would never end.
  const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('get_follow_list'));
  await Promise.all([failed, scroll('end')]);
  await row('ash149').waitFor();
  // The end of the list is still in view after the failure, which must not be enough to ask again.
  expect(asked).toBe(1);
  // Leaving the end and coming back is what allows the second request, so the way up has to be
  // finished before the way down begins.
  await scroll('start');
  await row('ash100').waitFor();
  await scroll('end');
  await expect.poll(() => asked).toBe(2);
  // Scrolls anew at each attempt, because the second page makes the list longer and the end
  // reached before is then its middle.
  await expect.poll(async () => (await scroll('end'), row('ash198').count())).toBe(1);
});
