/*
 * Sends contact messages to a test backend and compares the answers with the mails that come out
 * of it. The tests share one backend with its counted requests, mails and clock, so whatever one
 * test sends is still there for the next. Different sender addresses keep their limits apart.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { callFunction, openTestBackend, type TestBackend } from '../testing.ts';

let backend: TestBackend;
beforeAll(async () => void (backend = await openTestBackend()));
afterAll(() => backend.close());

const write = (sender: string, message: string, more = {}) =>
  callFunction(backend.client(sender), 'submit-contact', {
    email: `${crypto.randomUUID()}@cards.example`,
    message,
    appVersion: '1.0',
    ...more,
  });

test('a message reaches the makers, and one that is incomplete is refused', async () => {
  expect(
    await write('192.0.2.1', 'A card is missing.', { subject: 'Report\r\nBcc: all@cards.example' }),
  ).toEqual({});
  // Polled, because the mail may go out after the call was answered. The line break in the subject
  // has to arrive as a single space.
  await expect
    .poll(() => backend.mails)
    .toMatchObject([
      { subject: 'Report Bcc: all@cards.example', text: expect.stringContaining('A card is missing.') },
    ]);
  expect(await write('192.0.2.1', 'Short')).toEqual({ error: 'bad_request' });
});

test('a flood fills neither the mailbox nor the share of the codes, and no message in it is lost', async () => {
  // The limit counts by machine, so new sender addresses don't get around it.
  const flood = [];
  for (let time = 0; time < 8; time++) flood.push(await write('192.0.2.9', 'Buy my cards now!'));
  // One network may send 5 messages in 10 minutes, so 3 of 8 are refused.
  expect(flood.filter(({ error }) => error === 'rate_limited')).toHaveLength(3);

  // Nor do all the networks that one customer of an internet provider has.
  const oneCustomer = await Promise.all(
    Array.from({ length: 60 }, (_, network) => write(`2001:db8:1:${network}::1`, 'Buy my cards now!')),
  );
  // Each network sends just one message, but together they exceed the customer's 50 by 10.
  expect(oneCustomer.filter(({ error }) => error === 'rate_limited')).toHaveLength(10);

  const texts = Array.from({ length: 40 }, (_, number) => `I am number ${number} of many.`);
  const answers = await Promise.all(texts.map((text, number) => write(`198.51.100.${number}`, text)));
  expect(answers).toEqual(texts.map(() => ({})));
  const arrived = () => texts.filter((text) => backend.mails.some((mail) => mail.text.includes(text)));

  backend.ahead += 61 * 60_000;
  expect(await write('192.0.2.1', 'What happened here?')).toEqual({});
  await expect.poll(arrived).toEqual(texts);
  // All 40 texts have arrived in fewer than 40 mails, so some mails carry several messages.
  expect(backend.mails.length).toBeLessThan(40);
});
