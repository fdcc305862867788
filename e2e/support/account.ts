// Creates accounts by the same requests as the app.
import type { Page } from 'playwright-core';

export const PASSWORD = 'a card in the hand';

/** Signs up on the page and confirms with the code from the mail. Returns the address. */
export async function signUp(page: Page): Promise<string> {
  const email = `${crypto.randomUUID()}@cards.example`;
  await page.evaluate(
    async ([email, password]) => {
      const { auth } = await (await backend()).supabase();
      await auth.signUp({ email, password });
    },
    [email, PASSWORD] as const,
  );
  const code = await codeFor(page.url(), email);
  await page.evaluate(
    async ([email, token]) => {
      const client = await (await backend()).supabase();
      const { auth } = client;
      const { data, error } = await auth.verifyOtp({ email, token, type: 'signup' });
      if (error) throw error;
      // The prompt for a review would otherwise open in the middle of a journey.
      await client.from('users').update({ review_opted_out: true }).eq('id', data.user!.id);
    },
    [email, code] as const,
  );
  return email;
}

/** The code of the newest mail to that address. */
export async function codeFor(server: string, email: string): Promise<string> {
  const answer = await fetch(new URL('/desk/mail', server), { headers: { accept: 'application/json' } });
  const mails = (await answer.json()) as { to: string; text: string }[];
  const mail = mails.find(({ to }) => to === email.toLowerCase());
  return /\d{8}/.exec(mail!.text)![0];
}
