// Many cards at once.
import { expect, inject, test } from 'vitest';
import { addCopies, startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

/**
 * The recursive query counts from 1 to 1500, and each id also serves as number and name ending, so
 * id 2 becomes "Card 2". The set has to hold more than 1,000 cards for the limit on selecting all
 * to show.
 */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO sets (id, category_id, name, active) VALUES (1, 3, 'Tidepool', 1);
  WITH RECURSIVE n (id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM n WHERE id < 1500)
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, active)
    SELECT id, 3, 1, 'Card ' || id, id, 1, '["n"]', 1 FROM n;`;

/**
 * Its grade and certificate are what a careless move could lose; the last line of the test reads
 * the 77 back.
 */
const SLAB = {
  itemId: '2',
  grade: { company: 'psa', name: 'MINT', number: 9, cert: '77' },
};

const phones = phonesForThisFile();

test('selected cards move with all that is known of them, and without a network all stays as it is', async () => {
  const page = await phones.open();
  await startCollecting(page, inject('address'), CARDS);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const bar = page.getByRole('toolbar');

  await page.waitForFunction(() => app.navigate('Set', { setId: 1 }));
  // Nothing can be selected before the cards are there.
  await button(/^Card 1\b/).waitFor();
  await button('Select items').tap();
  await page.getByText('Select all', { exact: true }).tap();
  await page.getByText(/1,000/).first().waitFor();
  await bar.getByText('1,000 selected').waitFor();
  await bar.getByRole('button', { name: 'Done' }).tap();

  await addCopies(page, [{ itemId: '1' }, SLAB, { itemId: '3' }]);
  await page.evaluate(() => {
    app.store.dispatch({ type: 'ADD_LIST_SAGA', data: { name: 'Trades' } });
    const { selectedListId: listId } = app.store.getState().listReducer;
    app.navigate('CollectionList', { listId });
  });
  await page.getByRole('heading', { level: 1, name: /My Collection/ }).waitFor();
  // The ContextMenu key on card 1 starts the selection without a long press, and the tap then adds
  // card 2 to it. The count is awaited first, so that Edit opens for both.
  const selectTwo = async () => {
    await button(/^Card 1\b/).press('ContextMenu');
    await button(/^Card 2\b/).tap();
    await bar.getByText('2 selected').waitFor();
    await bar.getByRole('button', { name: 'Edit' }).tap();
  };
  // Waits for the app's own flag, since the browser's switch may act before the store has heard of
  // it. The value is passed as an argument because the inner function runs in the page and can't
  // see the test's variables.
  const isOffline = (offline: boolean) =>
    page.waitForFunction((offline) => app.store.getState().tempReducer.offline === offline, offline);

  await page.context().setOffline(true);
  await isOffline(true);
  await selectTwo();
  await page.getByRole('dialog').getByText('Remove', { exact: true }).first().tap();
  await button('Remove 2 cards').tap();
  // A name given as text also matches longer names, so "Remove" finds "Remove 2 cards" too; the
  // last match is the button that confirms.
  await button('Remove').last().tap();
  await page.getByText("You're offline. Your change wasn't saved.").last().waitFor();
  await page.context().setOffline(false);
  await isOffline(false);

  // The selection and its dialog are still there.
  await page.getByRole('dialog').getByText('Move', { exact: true }).first().tap();
  await button('Move 2 cards').tap();
  await button('Move').last().tap();
  // Three copies less the two moved leave one. The space after the 1 keeps numbers such as 10 from
  // matching.
  await button(/Total Cards: 1 /).waitFor();

  await page.evaluate(() => void app.navigate('Card', { itemId: '2' }));
  await page.getByRole('radio', { name: 'In 1 List' }).tap();
  await page.getByText('Trades', { exact: true }).last().waitFor();
  await button(/PSA 9/).first().tap();
  await page.getByTestId('collection-entry-sheet').waitFor();
  expect(await page.getByRole('textbox', { name: 'Certificate number' }).inputValue()).toBe('77');
});
