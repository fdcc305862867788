// A collection that is kept without a finger and without sight.
import { inject, test } from 'vitest';
import { expectFocus, expectHeard, forgetHeard, listen, pressAt } from '../support/byKeyboard';
import { startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

/**
 * Only one of the two names contains "pip", so the search in the first test has to announce
 * exactly one card.
 */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO sets (id, category_id, name, active) VALUES (1, 3, 'Tidepool', 1);
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, active) VALUES
    (1, 3, 1, 'Snom', 1, 1, '["n"]', 1),
    (2, 3, 1, 'Piplup', 2, 1, '["n"]', 1);`;

const phones = phonesForThisFile();

test('a card is found, added, moved and kept by keys alone, and each change is heard once', async () => {
  const page = await phones.open();
  await listen(page);
  await startCollecting(page, inject('address'), CARDS);
  await page.waitForFunction(() => app.navigate('Set', { setId: 1 }));
  // These three only bind the page to the shared helpers. Without a key, the choice is left to
  // `pressAt`.
  const press = (name: RegExp, key?: string) => pressAt(page, name, key);
  const on = (name: RegExp) => expectFocus(page, name);
  const heard = (...words: string[]) => expectHeard(page, ...words);

  await on(/^Tidepool/);
  await press(/^Open search/);
  await on(/^Search/);
  await forgetHeard(page);
  await page.keyboard.type('pip');
  await heard('Cards: 1');
  await press(/^Piplup/);
  await on(/^Piplup/);

  await press(/^Add with details/);
  await on(/^Add a copy/);
  // The form starts at one copy, so a single press gives 2. Both copies travel together through
  // the rest of the test.
  await press(/^Increase quantity/);
  await heard('Quantity: 2');
  // Radio buttons of a group are walked with the arrow keys: one step right of "Ungraded" chooses
  // the graded form, which brings up the PSA button.
  await press(/^Ungraded/, 'ArrowRight');
  await press(/^PSA/);
  await press(/^Save/);
  // Closing the form has to give the focus back to the button that opened it, or a keyboard user
  // would lose their place on the card.
  await on(/^Add with details/);
  await heard('Saved!');

  await press(/^Collection$/);
  await on(/^Collection$/);
  await press(/^Create New List/);
  // One key is pressed at the field itself and the rest is typed into whatever then has the focus:
  // "T" and "rades" make "Trades".
  await press(/^Name Your List/, 'T');
  await page.keyboard.type('rades');
  await press(/^Save/);
  await on(/^Create New List/);
  await heard('Created new list!');

  await press(/^My Collection, 2 cards/);
  await on(/My Collection$/);
  await press(/^Select items/);
  await heard('Select mode is on. Tap items to select them.');
  await press(/^Piplup/);
  await press(/^Edit$/);
  await on(/^Edit selected cards/);
  // End jumps to the last choice in the row that starts with "Add", which is the one for moving.
  await press(/^Add$/, 'End');
  await press(/^Move to/);
  await press(/^Trades/);
  // The button counts selected cards, not copies: one card is moved here, yet "Trades" shows 2
  // cards afterwards and "My Collection" 0.
  await press(/^Move 1 card/);
  await on(/^Move 1 card to Trades/);
  await press(/^Move$/);
  // Matches any name that isn't empty: it doesn't matter where the focus lands, as long as it is
  // on something that has a name.
  await on(/./);
  await heard('Done!');

  await page.keyboard.press('Escape');
  await on(/^My Collection, 0 cards/);
  await press(/^Trades, 2 cards/);
  await on(/Trades$/);
  await press(/^Edit List Settings/);
  await press(/^Delete List/);
  await on(/^Remove this list/);
  await press(/^Yes, delete/);
  await on(/^Are you SURE/);
  await press(/^Cancel/);
  await on(/^Edit List Settings/);
  await page.keyboard.press('Escape');
  await on(/^Trades, 2 cards/);
  // No words are passed: the delete questions were cancelled and nothing changed since "Done!", so
  // nothing more may have been announced.
  await heard();
});

test('the next card is told, and moves to a list that is made on the way', async () => {
  const page = await phones.open();
  await listen(page);
  await startCollecting(page, inject('address'), CARDS);
  await page.waitForFunction(() => app.navigate('Set', { setId: 1 }));
  const press = (name: RegExp, key?: string) => pressAt(page, name, key);
  const on = (name: RegExp) => expectFocus(page, name);
  const heard = (...words: string[]) => expectHeard(page, ...words);

  await on(/^Tidepool/);
  await press(/^Snom/);
  // The heading's text joins the card's name and its set's name without a space.
  await on(/^SnomTidepool/);
  await press(/^Next card/);
  await heard('Piplup, Tidepool · 2');
  await press(/^Add Normal/);
  await heard('Quantity: 1');

  await press(/^Collection$/);
  await press(/^My Collection, 1 card/);
  await on(/My Collection$/);
  await press(/^Select items/);
  await press(/^Piplup/);
  await press(/^Edit$/);
  await on(/^Edit selected cards/);
  await press(/^Add$/, 'End');
  await press(/^Create New List/);
  await press(/^Name Your List/, 'T');
  await press(/^Save/);
  // The list made inside the dialog is already chosen as the target once it is saved, so the move
  // goes on without picking it.
  await on(/^Move to: T/);
  await forgetHeard(page);
  await press(/^Move 1 card/);
  await press(/^Move$/);
  await heard('Done!');
  await page.keyboard.press('Escape');
  await press(/^T, 1 card/);
  await on(/T$/);
});
