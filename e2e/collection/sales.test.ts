// Sold copies, in a build that has sales.
import { inject, test } from 'vitest';
import { addCopies, startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';
import { buildWithSales } from '../support/salesBuild';

const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO items (id, category_id, name, product_type, variants) VALUES (1, 3, 'Pikachu', 1, '["n"]');`;

const phones = phonesForThisFile();

test('two of five copies are sold, the sale is corrected, and then they come back', async () => {
  const page = await phones.open();
  await startCollecting(page, inject('address'), CARDS, await buildWithSales(inject('program')));
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const figure = (name: string | RegExp) => page.getByRole('img', { name });
  // The purchase price of $2 for each copy is what the profits below are reckoned against.
  await addCopies(page, [{ itemId: '1', quantity: 5, purchasePrice: 2, purchasePriceCurrency: 'USD' }]);
  // Asked again and again until navigate returns something truthy, so it may be called before the
  // app is ready to navigate.
  await page.waitForFunction(() => app.navigate('Card', { itemId: '1' }));
  await page.getByRole('radio', { name: 'In 1 List' }).tap();
  await button(/quantity: 5/).tap();
  await button('Mark as sold').tap();

  const sell = page.getByTestId('sell-sheet');
  // Saved without a price first: the sheet has to stay open and say what is missing, and the count
  // of five must not change.
  await sell.getByRole('button', { name: 'Save' }).tap();
  await sell.getByText('Enter what you sold it for.').waitFor();
  await sell.getByRole('spinbutton').fill('2');
  // The comma has to be read as a decimal point. The profit is then 12.50 for both copies, less 1
  // in fees and 2 × 2 paid for them, which is 7.50.
  await sell.getByRole('textbox', { name: /^Sold for/ }).fill('12,50');
  await sell.getByRole('textbox', { name: 'Fees' }).fill('1');
  await figure('Profit: +$7.50').waitFor();
  await sell.getByRole('button', { name: 'Save' }).tap();
  await sell.waitFor({ state: 'detached' });
  // Five less the two that were sold.
  await button(/quantity: 3/).waitFor();

  await page.evaluate(() => void app.navigate('PortfolioAnalytics'));
  await page.getByRole('tab', { name: 'Sold' }).tap();
  await figure('Win Rate: 100%').waitFor();
  // No place of sale was chosen, so the sale stands under "Not noted" until it is corrected to
  // eBay below. The amount is what was paid, before fees.
  await figure(/^Not noted, \$12\.5, 1 sale, profit \+\$7\.50, 100%$/).waitFor();

  await page.evaluate(() => void app.navigate('SoldLog'));
  await button(/^Pikachu, Normal · NM · ×2, .*sold for \$12\.50, profit \+\$7\.50$/).tap();
  const edit = page.getByTestId('sale-edit-sheet');
  await edit.getByRole('button', { name: 'eBay' }).tap();
  await edit.getByRole('textbox', { name: 'Fees' }).fill('20');
  await edit.getByRole('button', { name: 'Save' }).tap();
  // The same locator serves for the second opening, so the first sheet must be gone before the
  // sale is tapped again.
  await edit.waitFor({ state: 'detached' });
  // 12.50 less 20 in fees and 4 paid makes -11.50; the pattern leaves out the cents.
  await figure(/^Profit: -\$11/).waitFor();
  await button(/eBay · My Collection/).tap();
  await edit.getByRole('button', { name: 'Return to collection' }).tap();
  await page.getByText(/^Nothing sold yet/).waitFor();
  await page.evaluate(() => void app.navigate('Card', { itemId: '1' }));
  // Returning the sale brings 3 + 2 = 5 copies. The card's screen has been opened twice by now, so
  // more than one figure may match and the last is taken.
  await figure(/^Total: 5/)
    .last()
    .waitFor();
});
