// What finishing a set costs, and what the cards cost that one wants.
import { expect, inject, test } from 'vitest';
import { expectAccessible } from '../support/accessibility';
import { addCopies, startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

/** A set of five cards, one of them numbered beyond it. */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO sets (id, category_id, name, active, item_count_cards) VALUES (1, 3, 'Old Harbour', 1, 5);
  INSERT INTO items (id, category_id, set_id, number, name, product_type, variants, active) VALUES
    (1, 3, 1, '1/4', 'Alakazam', 1, '["n"]', 1), (2, 3, 1, '2/4', 'Blastoise', 1, '["n"]', 1),
    (3, 3, 1, '3/4', 'Chansey', 1, '["n"]', 1), (4, 3, 1, '4/4', 'Charizard', 1, '["n"]', 1),
    (5, 3, 1, '5/4', 'Mew', 1, '["n"]', 1);
  INSERT INTO values_summary (item_id, tcgp_market, tcgp_7d) VALUES
    (1, 20, 10), (2, 10, 0), (3, 5, 0), (4, 300, 0), (5, 65, -20);
  INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES
    (1, 'n', 20), (2, 'n', 10), (3, 'n', 5), (4, 'n', 300), (5, 'n', 65);`;

const phones = phonesForThisFile();

test('a set tells what finishing it costs, and the watchlists what the wanted cards do', async () => {
  const page = await phones.open();
  await startCollecting(page, inject('address'), CARDS);
  // Unless `exact` is set, a string matches any part of an accessible name, whatever its case.
  // Tapping or waiting fails when several elements match, so names must be specific enough.
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const figure = (name: string | RegExp) => page.getByRole('img', { name });
  const section = (name: string) => page.getByRole('region', { name });
  const openTab = (name: string) => page.getByRole('tab', { name, exact: true }).tap();

  // `navigate` returns a boolean, and the call is repeated until that is true, so the test needs
  // no separate wait for the navigation to be ready.
  await page.waitForFunction(() => app.navigate('Set', { setId: 1 }));
  await button('Analytics').tap();
  await page.getByRole('heading', { level: 1, name: 'Set Analytics' }).waitFor();
  await button('See what completing it costs').tap();
  const curve = (reached: string) => figure(`Cost to Complete, ${reached}`);
  // The cheapest cards come first: 5, 10, 20, 65, 300. 75% of five cards is 3.75, so four are
  // needed, for 5 + 10 + 20 + 65 = 100. 90% is 4.5, so it takes all five, and costs as much as the
  // whole set.
  await curve('75% of the set for $100, 90% of the set for $400, 100% of the set for $400').waitFor();

  // A card comes in, and the curve moves.
  await addCopies(page, [{ itemId: '2' }, { itemId: '4' }]);
  // With Blastoise and Charizard owned, 75% lacks two more cards, for 5 + 20 = 25. 90% and 100%
  // both lack three, for 25 + 65 = 90.
  await curve('75% of the set for $25, 90% of the set for $90, 100% of the set for $90').waitFor();
  await figure('Secret rares, 0 of 1, 0%').waitFor();
  await expectAccessible(page);

  await openTab('Market');
  await section('Set Value').getByText('$400').waitFor();
  await section('Movers in This Set')
    .getByRole('button', { name: /^Alakazam/ })
    .waitFor();
  await openTab('Overview');
  await figure('Unique Cards: 2 of 5').waitFor();
  // The two owned cards are worth 10 + 300 = 310 of 400, which is 77.5% and is shown rounded.
  await figure('Of Set Value: 78%').waitFor();

  await page.evaluate(() => {
    // Defined inside `evaluate`, since a function of the test can't be called from the page. Both
    // actions carry the same temporary id, so the cards go to the list that was just created.
    const watch = (tempId: string, name: string, itemIds: string[]) => {
      app.store.dispatch({
        type: 'CREATE_WATCHLIST_SAGA',
        tempId,
        name,
        makeDefault: false,
        isPrivate: false,
      });
      app.store.dispatch({
        type: 'WATCHLIST_BULK_ADD_SAGA',
        watchlistId: tempId,
        itemIds,
        callback: undefined,
      });
    };
    watch('-71', 'Birthday', ['1', '2']);
    watch('-72', 'Someday', ['1', '5']);
  });
  await page.waitForFunction(() => app.navigate('WatchlistAnalytics'));
  // Alakazam is on both lists but counts once: 20 + 10 + 65 = 95. Blastoise is owned already,
  // which leaves 20 + 65 = 85 to buy.
  await figure('Value of Your Watchlists: $95').waitFor();
  await figure('Still to Buy: $85').waitFor();
  await section('Cheapest First').getByText('All 2 for $85').waitFor();
  await section('On Several Watchlists')
    .getByRole('button', { name: /^Alakazam.*On Birthday, Someday/ })
    .waitFor();
  await expectAccessible(page);
  await button(/^Birthday, worth \$30, \$20 still to buy, 1 of 2/).tap();
  await figure('Watchlist Value: $30').waitFor();
  // `count` doesn't wait, so this comes after the figure of the single list has appeared. Before
  // that, a missing section would prove nothing.
  expect(await section('By Watchlist').count()).toBe(0);
}, 240_000);
