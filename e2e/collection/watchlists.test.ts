// Cards that somebody wants: watched in one version or another, on one watchlist or several.
import { expect, inject, test } from 'vitest';
import { startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

/**
 * Only the Reverse Holofoil has prices: 5 as it is and 40 under the grade "9". An amount on the
 * sheet therefore shows which version was taken.
 */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1), ('rh', 'Reverse Holofoil', 2);
  INSERT INTO items (id, category_id, name, product_type, variants) VALUES (1, 3, 'Pikachu', 1, '["n", "rh"]');
  INSERT INTO values_variants (item_id, variant_code, tcgp_market, pc_graded) VALUES (1, 'rh', 5, '{"9": 40}');`;

const phones = phonesForThisFile();

// One card goes through the whole test: it is watched, given a version, taken off, brought back
// and put on a second watchlist, so each step needs the one before.
test('a star watches a card, the version can be chosen, and what was taken off comes back as it was', async () => {
  const page = await phones.open();
  await startCollecting(page, inject('address'), CARDS);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  /** Presses a button of a notice, which stays as long as one of them has the focus. */
  const press = async (name: string) => {
    const inNotice = page.getByRole('button', { name, exact: true });
    // The focus keeps the notice from going away between finding the button and tapping it.
    await inNotice.focus();
    await inNotice.tap();
  };
  await page.waitForFunction(() => app.navigate('Card', { itemId: '1' }));

  await button('Add to watchlist').tap();
  await page.getByText('Added to Watchlist').first().waitFor();
  await press('Details');
  const version = page.getByTestId('watchlist-version-sheet');
  await version.getByRole('button', { name: 'Reverse Holofoil' }).tap();
  await version.getByText('$5').waitFor();
  await version.getByText('Graded', { exact: true }).first().tap();
  await version.getByRole('button', { name: 'PSA' }).tap();
  // No grade is picked here. The sheet proposes one by itself, and the $40 shows that it is 9,
  // which the picker names below.
  await version.getByText('$40').waitFor();
  await version.getByRole('button', { name: 'Save' }).tap();
  await version.waitFor({ state: 'detached' });

  // Taking the card off and undoing it must bring back the version as well as the star. The
  // picker's label "Reverse Holofoil · PSA 9" is the proof, since a card that was simply added
  // again would have lost it.
  await button('Remove from watchlist').tap();
  await press('Undo');
  // The context menu key opens the picker, whereas a tap on the same button would take the card
  // off again.
  await button('Remove from watchlist').press('ContextMenu');
  const picker = page.getByTestId('watchlist-picker-sheet');
  await picker.getByRole('button', { name: 'Reverse Holofoil · PSA 9' }).waitFor();
  await picker.getByRole('button', { name: 'New watchlist' }).tap();
  await picker.getByRole('textbox').fill('Grails');
  await picker.getByRole('button', { name: 'Create watchlist' }).tap();
  // A watchlist made from the picker has to hold the card at once and be ticked, without another
  // tap.
  await picker.getByRole('checkbox', { name: 'Grails, 1 card', checked: true }).waitFor();
  await picker.getByRole('button', { name: 'Done' }).tap();
  await picker.waitFor({ state: 'detached' });

  await page.evaluate(() => void app.navigate('Watchlists'));
  // The card is now on both watchlists, so each counts 1 card.
  await button('Open Watchlist, Default, 1 card').waitFor();
  await button('Open Grails, 1 card').tap();
  await page.getByRole('heading', { level: 1, name: 'Grails' }).waitFor();
  await page.getByText('Items: 1').waitFor();
  // The screen before may still be on its way out.
  await button('Edit').last().tap();
  await page.getByRole('menuitem', { name: 'Delete watchlist' }).tap();
  await button('Delete').tap();
  await page.getByText('Deleted Grails').first().waitFor();
  await page.getByRole('heading', { level: 1, name: 'Watchlists' }).waitFor();
  // Of the two watchlists only the default one is left. The count is polled because the deleted
  // one may stay on the screen for a moment.
  await expect.poll(() => button(/^Open /).count()).toBe(1);
});
