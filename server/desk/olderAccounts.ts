/*
 * Creates accounts of the older generation, to try out how their content comes over. The form
 * gives the address, the password and two choices; change checks the first two, builds sample
 * content from the catalogue if it is wanted, and has the backend add the account. Success returns
 * to this page with the address in the query, for the confirmation.
 */
import type { Backend } from '../backend/index.ts';
import type { OlderContent } from '../backend/older/index.ts';
import type { CardService } from '../catalog/index.ts';
import { html } from './html.ts';
import { Mistake, type DeskPage } from './page.ts';

const LISTS = ['Binder', 'Doubles', 'Trades', 'Box in the attic', 'Favourites', 'First cards', ''];

/** The older generation's codes for the usual printing, holofoil and reverse holofoil. */
const PRINTINGS = ['no', 'ho', 'rh'];

/**
 * Sample content for an older account: several lists, one of them empty, a wishlist, and a card that the catalogue no
 * longer has.
 */
async function sampleContent(cards: Pick<CardService, 'find'>): Promise<OlderContent> {
  const found = (await cards.find('')).map(({ id, name }) => {
    // Both values follow from the id, so the same card gets the same ones every time: id 7 leaves
    // 1 when divided by 3, which gives "ho" and a quantity of 2.
    return { id, name, printing: PRINTINGS[id % PRINTINGS.length], quantity: 1 + (id % 3) };
  });
  // Each list takes the next five cards: the third, with index 2, gets those at 10 to 14. If fewer
  // cards are found, the later lists are shorter or empty, without an error.
  const lists = LISTS.map((name, index) => ({ name, cards: found.slice(index * 5, index * 5 + 5) }));
  // This is the card that the catalogue lacks: it has no id and no printing, and the cast hides
  // that from the type check. The slice above made a new array, so found stays as it was.
  lists[0]!.cards.push({ name: 'A card from a fair', quantity: 1 } as (typeof found)[0]);
  // The seven lists use up the first 35 cards at most, and the wishlist starts at index 40, so no
  // entry of found is in both. With 40 cards or fewer the wishlist is empty.
  return { lists: [...lists, { name: 'Empty', cards: [] }], wishlist: found.slice(40) };
}

export const olderAccountsPage = (
  backend: Pick<Backend, 'olderAccounts'>,
  cards: Pick<CardService, 'find'>,
): DeskPage => ({
  title: 'Older accounts',
  async show(query) {
    const added = query.get('added');
    const body = html`<p>
        Makes an account such as people had in the app's older generation, with seven lists and a wishlist.
        Sign in with it in the app, and the lists come over.
      </p>
      ${added !== null && html`<p role="status">${added} has an older account now.</p>`}
      <form method="post" class="fields">
        <label>Email <input type="email" name="email" required /></label>
        <label>Password <input name="password" required minlength="6" /></label>
        <label>
          The address was
          <select name="verified">
            <option value="yes">proved</option>
            <option value="no">never proved</option>
          </select>
        </label>
        <label>
          With cards
          <select name="cards">
            <option value="yes">yes</option>
            <option value="no">no</option>
          </select>
        </label>
        <button>Add</button>
      </form>`;
    return { data: null, body };
  },
  async change({ email = '', password = '', verified, cards: withCards }) {
    // Repeats the form's limits, since a request can also come as JSON without passing through the
    // form.
    if (!email.includes('@') || password.length < 6)
      throw new Mistake('It takes an address and six characters.');
    // Only "no" leaves the cards out, and below only "no" makes the address unproved. A request
    // without these fields gets cards and a proved address.
    const content = withCards === 'no' ? { lists: [], wishlist: [] } : await sampleContent(cards);
    if (!(await backend.olderAccounts.add(email, password, verified !== 'no', content))) {
      throw new Mistake(`${email} has an older account already.`);
    }
    // A bare plus would be read back as a space, so "a+b" has to travel as a%2Bb.
    return `?added=${encodeURIComponent(email)}`;
  },
});
