// All species by generation, and the page of one of them.
import { expect, inject, test } from 'vitest';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

/**
 * The numbers tie the cards to their species: 700 is Sylveon and 25 Pikachu. Eevee has no card,
 * and each species with one has it in a single language.
 */
const CARDS = `
  INSERT INTO sets (id, category_id, name, active) VALUES (1, 3, 'Tidepool', 1), (2, 1001, '潮池', 1);
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, dex_number, active) VALUES
    (1, 3, 1, 'Sylveon', '1', 1, '["n"]', '["700"]', 1), (2, 1001, 2, '皮卡丘', '1', 1, '["n"]', '["25"]', 1);`;

const phones = phonesForThisFile();

test('what is pressed stays in sight, and a filter that finds nothing says that a search still counts', async () => {
  const page = await phones.open();
  await prepareCards(page, inject('address'), CARDS);
  await page.goto(inject('address'));
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const top = async (name: RegExp) => (await button(name).boundingBox())!.y;
  await button('Pokédex').tap();

  await button(/^Generation I,/).tap();
  // The generation that folds away is many screens high.
  const kalos = /^Generation VI,/;
  await button(kalos).scrollIntoViewIfNeeded();
  // Opening this generation folds away the first one, above it. Without a correction the pressed
  // heading would move up and out of sight along with it.
  await button(kalos).tap();
  await button(/Sylveon/).waitFor();
  await expect.poll(() => top(kalos)).toBeGreaterThan(50);
  await expect.poll(() => top(kalos)).toBeLessThan(844);

  await page.getByRole('searchbox').fill('eevee');
  await button(/Eevee/).tap();
  const relative = button('View Sylveon');
  // With the cell at the upper edge the page is scrolled down as it is left. The species that
  // opens must nevertheless show its types in sight.
  await relative.evaluate((cell) => cell.scrollIntoView({ block: 'start' }));
  await relative.tap();
  const fairy = /^Show Fairy Pok/;
  await expect.poll(() => top(fairy)).toBeGreaterThan(50);
  // Sylveon's one card is English, so no other language may be offered.
  await expect.poll(() => button(/Cards$/).allTextContents()).toEqual(['English Cards']);

  // The type leads back to the list, where "eevee" still stands in the field. Eevee itself is no
  // Fairy, so nothing is left, and the message has to name the search too.
  await button(fairy).tap();
  await page.getByText('No Pokémon match "eevee" and your filters').waitFor();
});
