// Sends mails through a mail server. Without one, they only appear on the developer console.
import { createTransport } from 'nodemailer';
import type { BackendOptions } from './backend/index.ts';
import { OutOfReach } from './backend/outOfReach.ts';
import { CannotStart } from './settings.js';

export interface MailSettings {
  /** The mail server's address, with user and password. */
  url: string;
  /** The sender's address; by default the user name in the server's address. */
  from?: string;
}

export async function openMail({
  url,
  from,
}: MailSettings): Promise<Pick<BackendOptions, 'reachMail' | 'sendMail'>> {
  const { username, hostname } = new URL(url);
  const user = decodeURIComponent(username);
  const address = from || (user.includes('@') ? user : `varnelle@${hostname}`);
  const transport = createTransport(
    { url, connectionTimeout: 10_000, greetingTimeout: 10_000, socketTimeout: 20_000 },
    { from: { name: 'Varnelle', address } },
  );
  const told = async (work: Promise<unknown>) => {
    try {
      await work;
    } catch (cause) {
      throw new OutOfReach(`The mail server is out of reach: ${(cause as Error).message}`, { cause });
    }
  };
  await transport.verify().catch((error: Error) => {
    throw new CannotStart(`The mail server that SMTP_URL names can't be used: ${error.message}.`);
  });
  return {
    reachMail: () => told(transport.verify()),
    sendMail: (mail) => told(transport.sendMail(mail)),
  };
}
