// What a collection's analytics tell, tab by tab.
import { expect, inject, test } from 'vitest';
import { expectAccessible } from '../support/accessibility';
import { addCopies, startCollecting } from '../support/collector';
import { expectFits } from '../support/fit';
import { phonesForThisFile } from '../support/phones';

/** A set of four cards, one of them without a price. */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Base Set');
  INSERT INTO items (id, category_id, set_id, number, name, product_type, variants) VALUES
    (1, 3, 1, '1/4', 'Alakazam', 1, '["n"]'), (2, 3, 1, '2/4', 'Blastoise', 1, '["n"]'),
    (3, 3, 1, '3/4', 'Chansey', 1, '["n"]'), (4, 3, 1, '4/4', 'Charizard', 1, '["n"]');
  INSERT INTO values_summary (item_id, tcgp_market, tcgp_7d, tcgp_30d) VALUES
    (1, 20, 10, 25), (2, 10, 0, 0), (4, 300, 0, 0);
  INSERT INTO values_variants (item_id, variant_code, tcgp_market, pc_graded) VALUES
    (1, 'n', 20, '{"psa10": 100, "9": 30}'), (2, 'n', 10, '{"psa10": 60, "9": 80}'), (4, 'n', 300, NULL);`;

const phones = phonesForThisFile();

test('a small collection is worth reading about in every tab', async () => {
  const page = await phones.open();
  await startCollecting(page, inject('address'), CARDS);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const figure = (name: string | RegExp) => page.getByRole('img', { name });
  const section = (name: string) => page.getByRole('region', { name });
  const openTab = (name: string) => page.getByRole('tab', { name, exact: true }).tap();
  // Five copies of three cards: three Alakazam at 20 and one Blastoise at 10 make 70, and Chansey
  // has no price. Charizard stays out, to be the card that the set still lacks.
  await addCopies(page, [{ itemId: '1', quantity: 3 }, { itemId: '2' }, { itemId: '3' }]);
  await page.waitForFunction(() => app.navigate('PortfolioAnalytics'));

  // The average is that of the four copies with a price. The fifth doesn't count as 0.
  await figure('Average Card: $17.5').waitFor();
  await section('About These Values').getByText('1 card has no price yet.').waitFor();
  await section('Most Valuable')
    .getByRole('button', { name: /^Alakazam, 1\/4 · Base Set, \$60/ })
    .waitFor();
  // `tcgp_30d` is a percentage. Alakazam rose by 25% to 20, so it stood at 16, and a month ago the
  // copies were worth 3 × 16 + 10 = 58. The gain of 12 is 20.7% of that.
  await figure(/^\+\$12, \+20\.7%, \$58 a month ago, \$70 now/).waitFor();
  await button('Hide value').tap();
  // Hiding masks the amounts but leaves the percentage. The two checks that follow see the page in
  // this state.
  await figure(/^••••••, \+20\.7%, •••••• a month ago, •••••• now/).waitFor();
  await expectAccessible(page);
  await expectFits(page);

  await openTab('Completion');
  await button('Base Set, $300 to finish, 3 of 4, 75%').tap();
  await button(/^Charizard/).waitFor();
  // `void` drops the result, so that `evaluate` has nothing to hand back from the page.
  await page.evaluate(() => void device.send('back', undefined));

  await openTab('Selling');
  // One Alakazam is kept and two are extra, at 20 each.
  await section('Duplicates').getByText('2 extra copies, worth $40 together').waitFor();

  await openTab('Grading');
  // Reads the order of the rows once, as the part of each label before its first comma. It doesn't
  // wait for rows, hence the polling around it.
  const candidates = () =>
    section('Worth Grading')
      .getByRole('button')
      .evaluateAll((rows) => rows.map((row) => row.getAttribute('aria-label')!.split(',')[0]));
  // Ordered by what a grade adds to the price: for `psa10` that is 100 - 20 = 80 for Alakazam and
  // 60 - 10 = 50 for Blastoise.
  await expect.poll(candidates).toEqual(['Alakazam', 'Blastoise']);
  await page.getByRole('button', { name: 'Target grade, Grade 9', exact: true }).tap();
  // With grade 9 the order turns round: Blastoise gains 80 - 10 = 70, Alakazam only 30 - 20 = 10.
  await expect.poll(candidates).toEqual(['Blastoise', 'Alakazam']);
  await button('Grading cost per card, Not set').tap();
  // Typed with a decimal comma, which must be read as 12.5 and not as 1250.
  await page.getByRole('textbox', { name: 'Grading cost per card' }).fill('12,50');
  await button('Save').tap();
  await button('Grading cost per card, $12.5').waitFor();
  // The cost exceeds Alakazam's gain of 10, so it drops out. Blastoise still gains 70 - 12.5 =
  // 57.5.
  await expect.poll(candidates).toEqual(['Blastoise']);
});
