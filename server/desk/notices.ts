/*
 * Sends a sample notification to one user by name. The form offers the keys of SAMPLES as kinds,
 * and change looks up the chosen one and hands it to the backend together with its title, text and
 * screen. Success leads back to this page with the username in the query, from which show writes
 * its confirmation.
 */
import type { Backend } from '../backend/index.ts';
import { html } from './html.ts';
import { Mistake, type DeskPage } from './page.ts';

/** Sample notifications, worded like those that the app's own events cause. */
const SAMPLES = {
  new_follower: {
    title: 'New follower',
    body: 'Somebody collects along with you now.',
    screen: 'SocialHome',
  },
  trade_match: { title: 'A trade for you', body: 'Somebody has a card that you look for.', screen: 'Trades' },
  highlight: { title: 'Your day', body: 'Your collection has moved a lot today.', screen: 'User' },
  weekly_recap: { title: 'Your week', body: 'See what your collection did this week.', screen: 'User' },
};

export const noticesPage = (backend: Pick<Backend, 'notices'>): DeskPage => ({
  title: 'Notices',
  async show(query) {
    // Null unless the page was reached after sending. The confirmation rests on the address alone,
    // so loading it again repeats the words but sends nothing.
    const sent = query.get('sent');
    const body = html`<p>
        Tells a user something. It shows as a notification on every device where they have the app open and
        allow it.
      </p>
      ${sent !== null && html`<p role="status">Sent to ${sent}.</p>`}
      <form method="post" class="fields">
        <label>Username <input name="username" required autocapitalize="off" /></label>
        <label>
          What about
          <select name="kind">
            ${Object.entries(SAMPLES).map(([kind, { title }]) => html`<option value="${kind}">${title}</option>`)}
          </select>
        </label>
        <button>Send</button>
      </form>`;
    return { data: null, body };
  },
  async change({ username = '', kind = '' }) {
    // Must come before the lookup below, whose cast takes for granted that the kind is one of the
    // samples.
    if (!Object.hasOwn(SAMPLES, kind)) throw new Mistake(`There are no notices of the kind "${kind}".`);
    if (!(await backend.notices.tell(username, { kind, ...SAMPLES[kind as keyof typeof SAMPLES] }))) {
      throw new Mistake(`Nobody is called "${username}".`);
    }
    // Encoded so that a sign like & stays part of the name: "a&b" becomes ?sent=a%26b, which show
    // reads as "a&b" again.
    return `?sent=${encodeURIComponent(username)}`;
  },
});
