// What collectors show of themselves, who sees it, and how it ends.
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { expectAccessible } from '../support/accessibility';
import { collect, startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

const address = inject('address');

const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO items (id, category_id, name, product_type, variants)
    VALUES (1, 3, 'Pikachu', 1, '["n"]'), (2, 3, 'Eevee', 1, '["n"]'), (3, 3, 'Mew', 1, '["n"]');`;

const phones = phonesForThisFile();

async function collector() {
  const page = await phones.open();
  page.setDefaultTimeout(60_000);
  const { username } = await startCollecting(page, address, CARDS);
  // A screen that slides away still has its buttons, but they don't answer any more.
  const answering = page.locator(':not([inert] *)');
  // Joins both conditions, the name and not lying inside an inert element, so that during a change
  // of screens a tap goes to the one that stays.
  const button = (name: string) => page.getByRole('button', { name, exact: true }).and(answering);
  // Repeats the call until navigate returns something truthy. The name is passed in because the
  // function runs in the page.
  const visit = (username: string) =>
    page.waitForFunction((username) => app.navigate('Profile', { username }), username);
  return { page, username, button, visit };
}

/**
 * Has to be called before the step that causes the request, hence the Promise.all around each use:
 * an answer that came earlier isn't seen. An answer with an error doesn't count.
 */
const answered = (page: Page, procedure: string) =>
  page.waitForResponse((answer) => answer.url().includes(`/rpc/${procedure}`) && answer.ok());

test('a collector chooses what others see, and whom they share it with', async () => {
  // The two are set up one after the other, as each await ends before the next begins.
  const [ann, ben] = [await collector(), await collector()];
  await collect(ann.page, ['1', '2', '3']);
  // Waits until the backend has the watchlist, because Ben later looks for it on Ann's profile
  // from another phone.
  await Promise.all([
    answered(ann.page, 'create_watchlist'),
    ann.page.evaluate(() =>
      app.store.dispatch({ type: 'CREATE_WATCHLIST_SAGA', name: 'Ponies', isPrivate: false }),
    ),
  ]);
  await ann.page.getByRole('tab', { name: 'Collection' }).tap();
  await ann.button('Edit Profile').tap();
  await ann.button('Choose').tap();
  await ann.page.getByRole('searchbox').fill('char');
  await ann.button('Charizard').tap();
  await ann.button('Add a card to your showcase').first().tap();
  const card = (name: string) => ann.page.getByRole('checkbox', { name });
  // The second tap on Eevee takes it out again, which leaves Mew and Pikachu in the order of the
  // taps. By their ids Pikachu would come first, so the check on Ben's phone also proves the
  // order.
  for (const name of ['Mew', 'Eevee', 'Pikachu', 'Eevee']) await card(name).tap();
  await expectAccessible(ann.page);
  // The showcase must be saved before Ben opens the profile, and the closed picker alone doesn't
  // show that.
  await Promise.all([answered(ann.page, 'set_showcase'), ann.button('Done').tap()]);
  await ann.button('Mew').waitFor();
  await expectAccessible(ann.page);
  await ann.button('Back').tap();

  const userId = await ben.page.evaluate(() => app.store.getState().loginReducer.uid);
  const first = { rank: 1, user: { userId, username: ben.username }, metric: 7 };
  // Puts Ben on the leaderboard whatever the backend holds, so that Ann can get to his profile
  // from there. The route stays until the end of the test, which matters after the block.
  await ann.page.route('**/rpc/get_leaderboard', (route) => route.fulfill({ json: { entries: [first] } }));
  await ann.page.waitForFunction(() => app.navigate('Leaderboard'));
  await ann.page.getByRole('button', { name: `Rank 1, ${ben.username}` }).tap();
  // Ann follows first. That is why Ben is offered "Follow Back", and why trades appear only after
  // his tap, when each follows the other.
  await Promise.all([answered(ann.page, 'follow_user'), ann.button('Follow').tap()]);

  // Opened by its link, as collectors share it.
  await ben.page.goto(`${address}/u/${ann.username}`);
  await ben.button('Favorite Pokémon: Charizard').waitFor();
  // Fits only the bare names, so buttons with more in their label are left out. The labels are
  // then read in the order of the document.
  const shown = ben.page.getByRole('button', { name: /^(Mew|Eevee|Pikachu)$/ });
  await expect
    .poll(() => shown.evaluateAll((all) => all.map((tile) => tile.ariaLabel)))
    .toEqual(['Mew', 'Pikachu']);
  await ben.button('My Collection, 3 cards').waitFor();
  // count doesn't wait; the list awaited above shows that the profile is there, so 0 means that
  // the button is missing and not that it is late.
  expect(await ben.button('See trades with this collector').count()).toBe(0);
  await ben.button('Follow Back').tap();
  await ben.button('1 Followers').waitFor();
  await ben.button('See trades with this collector').waitFor();
  await ben.button('Ponies, 0 cards').waitFor();
  await expectAccessible(ben.page);
  await ben.button('Pikachu').tap();
  await ben.page.getByRole('heading', { level: 1, name: 'Pikachu' }).waitFor();

  // Ben has the profile open when Ann blocks him. She has gone on to his list before the backend answers.
  let answer = () => {};
  const mayAnswer = new Promise<void>((resolve) => (answer = resolve));
  // Lets the request go on only when answer is called, which gives Ann the time to open Ben's list
  // first.
  await ann.page.route('**/rpc/block_user', (route) => mayAnswer.then(() => route.continue()));
  await ann.button('More Options').tap();
  await ann.button('Block').tap();
  await ann.page.getByRole('alertdialog').getByRole('button', { name: 'Block' }).tap();
  await ann.button('My Collection, 0 cards').tap();
  await ann.page.getByRole('heading', { level: 1, name: 'My Collection' }).waitFor();
  answer();
  await ann.page.getByText('Collector blocked.').first().waitFor();
  // Blocking him removes his profile, which was open beneath his list.
  const ofProfile = ann.page.getByRole('button', { name: 'More Options', includeHidden: true });
  // The profile lies under another screen, where a query by role would normally pass over it. With
  // includeHidden its button is counted, so 0 proves that it has been removed and not just
  // covered.
  await expect.poll(() => ofProfile.count()).toBe(0);
  // One step back leads to the leaderboard, since the profile between them is gone.
  await ann.button('Back').tap();
  // The made-up answer still names Ben as its one entry, so the empty leaderboard shows that the
  // app leaves out whom the user has blocked.
  await ann.page.getByText('Not enough collectors yet').waitFor();

  // Ben comes back to a profile that he had open before the block. What was loaded then must not
  // be shown any longer, nor its menu.
  await ben.button('Back').tap();
  await ben.page.getByText("This profile isn't available").waitFor();
  expect(await ben.button('More Options').count()).toBe(0);
  // The block works both ways: Ann can't open Ben's profile either, even when she goes to it by
  // name.
  await ann.visit(ben.username);
  await ann.page.getByText("This profile isn't available").waitFor();
}, 240_000);
