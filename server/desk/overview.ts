/*
 * Draws the desk's start page, where each link comes with a line on how things stand there. All of
 * it is gathered from the shared outbox, journal, faults and clock when the page is shown. There
 * is no change method, so the desk answers a POST here with status 405.
 */
import type { MovableClock } from '../clock.ts';
import type { Faults } from '../http/faults.ts';
import { html } from './html.ts';
import type { Journal } from './journal.ts';
import type { Outbox } from './mail.ts';
import { longDay, time, type DeskPage } from './page.ts';

interface Shown {
  outbox: Outbox;
  journal: Journal;
  faults: Faults;
  /**
   * Has to be the movable clock, since the plain Clock has no today().
   */
  clock: MovableClock;
}

export const overviewPage = ({ outbox, journal, faults, clock }: Shown): DeskPage => ({
  title: 'Desk',
  async show() {
    // The outbox puts new mails in front, so this is the latest one, or undefined if there are
    // none.
    const [mail] = outbox.list();
    // Waits for reports that are still being written, then reads the files anew, so the counts
    // include them.
    const reports = await journal.list();
    const errors = reports.filter(({ kind }) => kind === 'error').length;
    // What stands in now may be markup or plain text. Plain text is escaped when the list is
    // drawn, and the mail's subject already is by its own html call.
    const places = [
      { to: 'mail', title: 'Mail', now: mail ? html`${mail.subject}, ${time(mail.at)}` : 'No mail yet' },
      {
        to: 'reports',
        title: 'Reports',
        now: reports.length ? `${reports.length} reports, ${errors} of them errors` : 'Nothing yet',
      },
      { to: 'cards', title: 'Cards', now: 'Change a name or a price' },
      { to: 'today', title: 'Today', now: longDay(clock.today()) },
      {
        to: 'faults',
        title: 'Faults',
        now: faults.list().length ? `${faults.list().length} in place` : 'Everything answers as it should',
      },
    ];
    const body = html`<p>For whoever sits beside the phone: what it sends, and what reaches it.</p>
      <ul class="places">
        ${places.map(
          ({ to, title, now }) =>
            html`<li>
              <a href="/desk/${to}"><strong>${title}</strong> <span>${now}</span></a>
            </li>`,
        )}
      </ul>`;
    // A client that asks for JSON gets the paths alone, such as /desk/mail.
    return { data: places.map(({ to }) => `/desk/${to}`), body };
  },
});
