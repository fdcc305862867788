import { html, type Html } from './html.ts';

/** A page of the desk, the developer console. Tests can also get its content as JSON. */
export interface DeskPage {
  title: string;
  /** Whether the app itself may request the page, from this machine only. */
  isForApp?: boolean;
  show(query: URLSearchParams): Promise<{ data: unknown; body: Html }>;
  /** Handles a form or a test's request. May return the query string of the page to show afterwards. */
  change?(fields: Fields): Promise<string | void>;
}

export type Fields = Record<string, string>;

/** An invalid input, with a sentence for the person who entered it. */
export class Mistake extends Error {
  override name = 'Mistake';
}

export function layout(title: string, path: string, pages: Record<string, DeskPage>, body: Html): Html {
  const links = Object.entries(pages).map(
    ([to, page]) => html`<a href="${to}" ${to === path && html`aria-current="page"`}>${page.title}</a>`,
  );
  return html`<!doctype html>
    <html lang="en">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width" />
        <meta name="color-scheme" content="light dark" />
        <title>${title} · Varnelle</title>
        <link rel="icon" href="/icon.svg" />
        <link rel="stylesheet" href="/desk/style.css" />
      </head>
      <body>
        <nav aria-label="Desk">${links}</nav>
        <main>
          <h1>${title}</h1>
          ${body}
        </main>
      </body>
    </html>`;
}

export const time = (at: number | string) =>
  html`<time datetime="${new Date(at).toISOString()}"
    >${new Date(at).toLocaleString('en-GB', { dateStyle: 'medium', timeStyle: 'medium' })}</time
  >`;

export const longDay = (day: string) =>
  new Date(day).toLocaleDateString('en-GB', { dateStyle: 'full', timeZone: 'UTC' });
