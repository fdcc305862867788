// A new account, made as a user makes one.
import type { Page } from 'playwright-core';

export const PASSWORD = 'a card in the hand';

/** Signs up on the page and confirms with the code from the mail. Answers the address. */
export async function signUp(page: Page): Promise<string> {
  const email = `${crypto.randomUUID()}@cards.example`;
  await page.evaluate(
    async ([email, password]) => {
      const { auth } = await (await backend()).supabase();
      await auth.signUp({ email, password });
    },
    [email, PASSWORD] as const,
  );
  const mailbox = new URL('/desk/mail', page.url());
  const mails = await fetch(mailbox, { headers: { accept: 'application/json' } });
  const mail = ((await mails.json()) as { to: string; text: string }[]).find(({ to }) => to === email);
  await page.evaluate(
    async ([email, token]) => {
      const { auth } = await (await backend()).supabase();
      const { error } = await auth.verifyOtp({ email, token, type: 'signup' });
      if (error) throw error;
    },
    [email, /\d{6}/.exec(mail!.text)![0]] as const,
  );
  return email;
}
