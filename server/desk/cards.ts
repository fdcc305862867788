/*
 * Searches for cards and corrects their names and prices. The text in the query selects the cards,
 * and each one is drawn with its own form. A submitted form comes back to change, which checks the
 * id, lets correction work out what differs and passes only that on to the card service. The old
 * values travel along in hidden fields, so the comparison is with what the page displayed, not
 * with what the service holds by then.
 */
import type { CardService, CardSummary } from '../catalog/index.ts';
import { html } from './html.ts';
import { Mistake, type DeskPage, type Fields } from './page.ts';

export const cardsPage = (cards: CardService): DeskPage => ({
  title: 'Cards',
  async show(query) {
    const text = query.get('find')?.trim() ?? '';
    // Without a text nothing is looked up, so the page opens with the form alone.
    const found = text ? await cards.find(text) : [];
    const body = html`<p>
        Correct a name or a price, and watch the change arrive in the app with its next update.
      </p>
      <form class="fields">
        <label>Name, set or number <input type="search" name="find" value="${text}" required /></label>
        <button>Find</button>
      </form>
      ${text !== '' && found.length === 0 && html`<p class="empty">No card is called that.</p>`}
      <ul class="cards">
        ${found.map((card) => draw(card, text))}
      </ul>`;
    return { data: found, body };
  },
  async change(fields) {
    const id = Number(fields.id);
    // A missing id has become NaN by now and is refused here.
    if (!Number.isSafeInteger(id)) throw new Mistake('Which card?');
    // The correction is worked out before the service is called, so a badly written price also
    // keeps a new name from being saved.
    await cards.change(id, correction(fields));
    // Leads back to the same search and down to the card: find "mew" and id 7 give
    // ?find=mew#card-7.
    return `?${new URLSearchParams({ find: fields.find ?? '' })}#card-${id}`;
  },
});

const draw = ({ id, name, set, number, price, picture }: CardSummary, find: string) =>
  html`<li id="card-${id}">
    ${picture && html`<img src="${picture}" alt="" loading="lazy" />`}
    <form method="post" class="fields">
      <p>${[set, number].filter(Boolean).join(', ')}</p>
      <input type="hidden" name="id" value="${id}" />
      <input type="hidden" name="find" value="${find}" />
      <input type="hidden" name="oldName" value="${name}" />
      <input type="hidden" name="oldPrice" value="${price}" />
      <label class="wide">Name <input name="name" value="${name}" required /></label>
      <label>Price in US dollars <input name="price" value="${price}" inputmode="decimal" /></label>
      <button>Save</button>
    </form>
  </li>`;

/**
 * Only the fields that were changed. A price that is sent back unchanged would count as corrected, and no longer follow
 * the market.
 */
function correction({ name, price, oldName, oldPrice }: Fields) {
  const to: { name?: string; price?: number } = {};
  if (name && name !== oldName) to.name = name;
  // Both are still text, so "0" counts as filled in and a price of 0 gets through, while an
  // emptied field leaves the price alone.
  if (price && price !== oldPrice) {
    // Takes 0 to 9999999.99; 12,50 and 12.505 are refused.
    if (!/^\d{1,7}(\.\d{1,2})?$/.test(price)) throw new Mistake('A price is written like 12.50.');
    to.price = Number(price);
  }
  return to;
}
