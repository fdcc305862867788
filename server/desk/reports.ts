/*
 * Collects what pages of the app report about themselves and shows it to the developer.
 * `takeReports` checks a posted list and adds it to the journal; `reportsPage` reads the same
 * journal back, filters it by kind and draws it. The two share no state but the journal passed to
 * each. What a report must look like is decided by `isReport`, so the drawing code relies on
 * reports having passed it.
 */
import { failure } from '../http/handler.ts';
import { isFromOwnPage } from '../http/sender.ts';
import { html } from './html.ts';
import { isReport, REPORT_KINDS, type Journal, type Report } from './journal.ts';
import { time, type DeskPage } from './page.ts';

/**
 * Applied after the filter by kind, so a filtered page still shows up to 200 reports of its kind.
 * The slice takes the head of the list, so "newest first" rests on the order that `journal.list`
 * returns.
 */
const SHOWN = 200;

/** Receives reports from any page of this server. Unlike the desk, it can be reached by phones elsewhere. */
export async function takeReports(request: Request, journal: Journal): Promise<Response> {
  if (request.method !== 'POST') return failure(405, 'Reports can only be sent.', { allow: 'POST' });
  // Method and sender are checked before the body is read, so a refused request costs no parsing.
  if (!isFromOwnPage(request)) return failure(403, 'Reports come from the app alone.');
  // Broken JSON becomes undefined, which fails the check below and ends in a 400 instead of an
  // exception.
  const reports: unknown = await request.json().catch(() => undefined);
  // One bad entry refuses the whole list, so nothing is stored by halves. An empty list passes and
  // is answered with 204.
  if (!Array.isArray(reports) || !reports.every(isReport)) {
    return failure(400, 'Reports come as a list, each with a kind, a time, a session and a name.');
  }
  try {
    // The `await` has to stay inside the `try`, or a rejected write would bypass the `catch`.
    await journal.add(reports);
  } catch (error) {
    // JSON can be read at any depth, but not written.
    if (error instanceof RangeError) return failure(400, 'A report is nested too deeply.');
    throw error;
  }
  return new Response(null, { status: 204 });
}

export const reportsPage = (journal: Journal): DeskPage => ({
  title: 'Reports',
  async show(query) {
    // A missing or empty kind shows everything; an unknown one matches no report and leads to
    // "Nothing yet."
    const kind = query.get('kind');
    const reports = (await journal.list()).filter((report) => !kind || report.kind === kind).slice(0, SHOWN);
    const body = html`<p>What the app told about itself, the newest ${SHOWN} first.</p>
      <p class="filters">
        <a href="/desk/reports" ${!kind && html`aria-current="true"`}>all</a>
        ${REPORT_KINDS.map(
          (each) =>
            html`<a href="/desk/reports?kind=${each}" ${each === kind && html`aria-current="true"`}
              >${each}s</a
            >`,
        )}
      </p>
      ${reports.length === 0 && html`<p class="empty">Nothing yet.</p>`}
      <ol class="reports">
        ${reports.map(draw)}
      </ol>`;
    return { data: reports, body };
  },
});

/**
 * Details are left out only when undefined: a null is drawn as the text "null".
 */
const draw = ({ kind, at, session, name, details }: Report) =>
  html`<li class="${kind}">
    <p><strong>${name}</strong> <span>${kind}, ${time(at)}, run ${session.slice(0, 8)}</span></p>
    ${details !== undefined && html`<pre>${textOf(details)}</pre>`}
  </li>`;

/** Texts are returned unchanged, which keeps the line breaks of an error's stack. */
function textOf(details: unknown): string {
  if (typeof details === 'string') return details;
  if (typeof details !== 'object' || details === null) return JSON.stringify(details);
  // One line per entry: `{ message: 'x', line: 3 }` becomes "message: x" and "line: 3". Arrays
  // pass here too, with their indexes as names.
  return Object.entries(details)
    .map(([name, value]) => `${name}: ${typeof value === 'string' ? value : JSON.stringify(value)}`)
    .join('\n');
}
