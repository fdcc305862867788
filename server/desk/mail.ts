import type { Mail } from '../backend/index.ts';
import { html } from './html.ts';
import { time, type DeskPage } from './page.ts';

interface SentMail extends Mail {
  at: number;
}

const KEPT = 100;

/**
 * Collects the mails instead of sending them, for the desk. They are only kept in memory, since the codes in them open
 * accounts.
 */
export class Outbox {
  #mails: SentMail[] = [];

  readonly sendMail = async (mail: Mail) => {
    this.#mails = [{ ...mail, at: Date.now() }, ...this.#mails].slice(0, KEPT);
  };

  /** Always succeeds, since no mail server is involved. */
  readonly reachMail = async () => {};

  /** All mails, the newest first. */
  list(): readonly SentMail[] {
    return this.#mails;
  }
}

export const mailPage = (outbox: Outbox): DeskPage => ({
  title: 'Mail',
  async show() {
    const mails = outbox.list();
    const body = html`<p>What the app sends by mail lands here. <a href="/desk/mail">Look again</a></p>
      ${mails.length === 0 && html`<p class="empty">No mail yet.</p>`} ${mails.map(draw)}`;
    return { data: mails, body };
  },
});

function draw({ at, to, subject, text }: SentMail) {
  const code = /\b\d{6,8}\b/.exec(text)?.[0];
  return html`<article>
    <header>
      <h2>${subject}</h2>
      <p>To ${to}, ${time(at)}</p>
    </header>
    ${code && html`<p class="code">${code}</p>`}
    <pre>${text}</pre>
  </article>`;
}
