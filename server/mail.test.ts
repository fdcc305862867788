/*
 * Tests openMail against a small SMTP server on this machine. The server first takes one mail and
 * is then closed, after which the functions opened earlier and a fresh openMail must both fail,
 * each with its own error.
 */
import { createServer, type AddressInfo, type Server } from 'node:net';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { expect, test } from 'vitest';
import { OutOfReach } from './backend/outOfReach.ts';
import { openMail } from './mail.ts';
import { CannotStart } from './settings.js';

/** A minimal mail server, which accepts any mail. */
async function listenForMail(mails: string[]): Promise<Server> {
  const server = createServer((socket) => {
    socket.write('220 ready\r\n');
    // Undefined while commands are read, a list between DATA and the line with a single dot. Lines
    // of the mail get no reply; the dot stores them and is answered with 250.
    let mail: string[] | undefined;
    createInterface(socket).on('line', (line) => {
      if (mail && line !== '.') return void mail.push(line);
      if (mail) mails.push(mail.join('\n'));
      mail = line === 'DATA' ? [] : undefined;
      socket.write(mail ? '354 go on\r\n' : line === 'QUIT' ? '221 bye\r\n' : '250 done\r\n');
    });
    // Without a listener, a connection error would be thrown and break the test run.
    socket.on('error', () => {});
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return server;
}

test('mails go out, and a mail server that is gone is told at the start and to each request', async () => {
  const mails: string[] = [];
  const server = await listenForMail(mails);
  const url = `smtp://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const { reachMail, sendMail } = await openMail({ url, from: 'cards@varnelle.example' });
  const mail = { to: 'misty@example.org', subject: 'Your code', text: '402931 is your code.' };
  await reachMail();
  await sendMail(mail);
  expect(mails).toHaveLength(1);
  for (const part of [
    'From: Varnelle <cards@varnelle.example>',
    `To: ${mail.to}`,
    `Subject: ${mail.subject}`,
    mail.text,
  ]) {
    expect(mails[0]).toContain(part);
  }

  server.close();
  // Comes only when open connections have ended too, so the next calls find nobody listening.
  await once(server, 'close');
  await expect(reachMail()).rejects.toThrow(OutOfReach);
  await expect(sendMail(mail)).rejects.toThrow(OutOfReach);
  const start = openMail({ url });
  await expect(start).rejects.toThrow(CannotStart);
  // The message must name the setting and the cause on one line and end there with a full stop.
  await expect(start).rejects.toThrow(/SMTP_URL.*ECONNREFUSED[^\n]*\.$/);
});
