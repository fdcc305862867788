/*
 * Shows which day the server's clock has and lets the developer move it. Both forms post a field
 * `day` to `change`, which checks it before the clock moves; `show` then reads the new day from
 * the same clock.
 */
import type { MovableClock } from '../clock.ts';
import { html } from './html.ts';
import { longDay, Mistake, type DeskPage } from './page.ts';

export const todayPage = (clock: MovableClock): DeskPage => ({
  title: 'Today',
  async show() {
    const today = clock.today();
    // Days are parsed and written in UTC, where each has 86,400,000 ms, so 2026-12-31 leads to
    // 2027-01-01 in any time zone.
    const next = new Date(Date.parse(today) + 86_400_000).toISOString().slice(0, 10);
    const body = html`<p>
        For the catalogue it is <strong>${longDay(today)}</strong>. Prices, releases and updates follow when
        the day moves. The next start of the server sets it back.
      </p>
      <form method="post">
        <button name="day" value="${next}">One day on</button>
      </form>
      <form method="post" class="fields">
        <label>Another day <input type="date" name="day" value="${today}" required /></label>
        <button>Move</button>
      </form>`;
    return { data: today, body };
  },
  async change({ day = '' }) {
    // The pattern refuses a missing day and other spellings that `Date.parse` may accept; the
    // parse refuses numbers out of range, such as 2026-13-01.
    if (!/^\d{4}-\d\d-\d\d$/.test(day) || Number.isNaN(Date.parse(day))) {
      throw new Mistake('A day is written like 2026-12-24.');
    }
    clock.moveTo(day);
  },
});
