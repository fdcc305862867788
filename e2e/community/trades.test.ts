// What collectors find in each other's lists: cards to look at, and cards to trade.
import type { Page } from 'playwright-core';
import { inject, test } from 'vitest';
import { expectAccessible } from '../support/accessibility';
import { collect, startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

/**
 * One copy of each card makes a list worth 5 + 7.5 = 12.5, the sum that the test looks for. The
 * 7.5 alone is what it expects beside Eevee among the trades.
 */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO items (id, category_id, name, product_type, variants)
    VALUES (1, 3, 'Pikachu', 1, '["n"]'), (2, 3, 'Eevee', 1, '["n"]');
  INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (1, 'n', 5), (2, 'n', 7.5);`;

const phones = phonesForThisFile();

async function collector() {
  const page = await phones.open();
  page.setDefaultTimeout(60_000);
  const { username } = await startCollecting(page, inject('address'), CARDS);
  return { page, username, button: (name: string | RegExp) => page.getByRole('button', { name }) };
}

const follow = async (page: Page, username: string) => {
  // Polls until `navigate` returns something truthy, so a call that comes too early for the app is
  // repeated rather than lost.
  await page.waitForFunction((username) => app.navigate('Profile', { username }), username);
  // Listening starts before the tap, since an answer that came in between would be missed and the
  // wait would run into its timeout.
  const answered = page.waitForResponse((answer) => answer.url().endsWith('/rpc/follow_user') && answer.ok());
  // The anchors leave out a button that reads Following. Whoever follows second may be offered
  // Follow Back, as the other already follows them.
  await page.getByRole('button', { name: /^Follow( Back)?$/ }).tap();
  await answered;
};

test('a card in a friend’s list can be wanted, and is theirs to trade until the list turns private', async () => {
  const [ann, ben] = [await collector(), await collector()];
  await collect(ann.page, ['1', '2']);
  await follow(ann.page, ben.username);
  await follow(ben.page, ann.username);

  await ben.button('My Collection, 2 cards').tap();
  await ben.page.getByTestId('public-list-value').getByText('$12.5').waitFor();
  await expectAccessible(ben.page);
  await ben.button(/^Eevee/).tap();
  await ben.button('Add to watchlist').tap();
  await ben.page.getByText('Added to Watchlist').first().waitFor();
  // The backend finds possible trades, so the watched card has to be saved there first.
  await ben.page.waitForFunction(() => !app.hasUnsettledWrites());

  await ben.page.waitForFunction(() => app.navigate('Trades'));
  // Ben watches Eevee alone, so one of Ann's two cards counts.
  await ben.button(`${ann.username}, Has 1 you want`).tap();
  await ben.button(/^Eevee, .*\$7\.5/).waitFor();
  await ben.page.getByText('None of your public cards are on their watchlists.').waitFor();
  await expectAccessible(ben.page);

  const hidden = ann.page.waitForResponse(
    (answer) => answer.url().includes('/rest/v1/collections') && answer.ok(),
  );
  await ann.page.evaluate(() => {
    const listId = app.store.getState().listReducer.selectedListId!;
    const data = { listId, name: 'My Collection', description: '', image: '', isPrivate: true, silent: true };
    app.store.dispatch({ type: 'EDIT_LIST_SAGA', data });
  });
  await hidden;
  await ann.page.waitForFunction(() => app.navigate('Settings'));
  // The method matters: a read of the same path would end the wait before the change is stored.
  const turnedPrivate = ann.page.waitForResponse(
    (answer) =>
      answer.url().includes('/rest/v1/users') && answer.request().method() === 'PATCH' && answer.ok(),
  );
  await ann.page.getByRole('switch', { name: 'Private Profile' }).tap();
  await turnedPrivate;
  // Ben's screen still holds the earlier result. Asking again makes sense only after both of Ann's
  // writes have been answered, or the old trade could come back.
  await ben.button('Refresh').press('Enter');
  await ben.page.getByText('None of their public cards are on your watchlists.').waitFor();
  await ben.button('Following').tap();
  await ben.page.getByRole('alertdialog').getByText("you won't be able to follow them again").waitFor();
});
