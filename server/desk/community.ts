/*
 * Lists what was reported, with buttons to hide it, show it again or close the report, and the
 * made-up collectors below. Each complaint is drawn as a form of its own that carries the report,
 * reason and target in hidden fields, with buttons that depend on the complaint's state. The
 * pressed button's value decides what change asks of the moderation service. Nothing is kept here
 * between requests: each time the page is shown, both lists are fetched again.
 */
import { isHideable, isPart, type Complaint } from '../backend/community/index.ts';
import type { Moderation } from '../backend/community/moderation.ts';
import { html } from './html.ts';
import { Mistake, time, type DeskPage } from './page.ts';

export const communityPage = (moderation: Moderation): DeskPage => ({
  title: 'Community',
  async show() {
    const [reports, madeUp] = await Promise.all([moderation.reports(), moderation.madeUp()]);
    const body = html`<p>
        What collectors have reported. Hidden names, photos and texts come back once they are changed.
      </p>
      ${reports.length === 0 && html`<p class="empty">Nobody has reported anything.</p>`} ${reports.map(draw)}
      <h2>Made-up collectors</h2>
      <p>
        To be one of them, ask the app for a new password for their address; the code comes to
        <a href="/desk/mail">Mail</a>.
      </p>
      <ul>
        ${madeUp.map(({ email, username }) => html`<li>${username} <code>${email}</code></li>`)}
      </ul>`;
    return { data: { reports, madeUp }, body };
  },
  async change({ report = '', reason = '', target = '', hidden = '', done }) {
    // Comes before the checks below, because a complaint with nothing to hide must still be
    // closable.
    if (done) return moderation.close(report);
    if (!isHideable(reason) || !target) throw new Mistake('There is nothing to hide.');
    // "false" shows the content again and any other value hides it. So "true" hides it with no
    // part named, while "name" hides it and is passed on as the part if isPart accepts it.
    await moderation.hide(reason, target, hidden !== 'false', isPart(hidden) ? hidden : '');
  },
});

/** What can be done about a complaint: the value of each button with its words. */
function choicesFor({ reason, hasParts, isHidden }: Complaint): [value: string, words: string][] {
  if (!isHideable(reason)) return [];
  // Asked before hasParts, so content that is already hidden gets one button to show it again,
  // even if it has parts that could be hidden separately.
  if (isHidden) return [['false', 'Show again']];
  if (!hasParts) return [['true', 'Hide']];
  return [
    ['name', 'Hide for its name'],
    ['description', 'Hide for its description'],
  ];
}

const draw = (complaint: Complaint) => {
  const { id, reason, note, at, username, target, text } = complaint;
  // A browser sends only the button that was pressed, so this form delivers either hidden or done,
  // never both.
  return html`<article>
    <header>
      <h2>${username ?? 'Without a name'}</h2>
      <p>${reason}, ${time(at)}</p>
    </header>
    ${text && html`<p>${text}</p>`} ${note && html`<pre>${note}</pre>`}
    <form method="post">
      <input type="hidden" name="report" value="${id}" />
      <input type="hidden" name="reason" value="${reason}" />
      <input type="hidden" name="target" value="${target}" />
      ${choicesFor(complaint).map(([value, words]) => html` <button name="hidden" value="${value}">${words}</button>`)}
      <button name="done" value="yes">Close</button>
    </form>
  </article>`;
};
