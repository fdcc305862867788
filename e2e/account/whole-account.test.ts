// What an account has to do with the phone around the app, seen in the drawn phone beside the server's desk.
import type { FrameLocator, Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { codeFor, PASSWORD } from '../support/account';
import { INSTALLED } from '../support/downloads';
import { phonesForThisFile } from '../support/phones';

const phones = phonesForThisFile();

/** The desk has an address of its own, which serves the app as well. */
async function deskAddress(): Promise<string> {
  // The redirect isn't followed, because its Location header is what tells the desk's origin.
  const answer = await fetch(`${inject('address')}/desk/mail`, { redirect: 'manual' });
  return new URL(answer.headers.get('location')!).origin;
}

/**
 * The desk answers a successful form with an empty body. Comparing the text and not the status
 * puts the desk's own message into the test's failure.
 */
const atDesk = async (page: string, fields: object) => {
  const answer = await fetch(`${await deskAddress()}/desk/${page}`, {
    method: 'POST',
    body: JSON.stringify(fields),
  });
  expect(await answer.text()).toBe('');
};

/**
 * Opens a wide desktop page that draws a phone, with the app in an iframe inside it. What belongs
 * to the device, such as the sensor, permission prompts and notifications, is pressed on `page`;
 * what belongs to the app is found through `app`.
 */
async function openDrawnPhone(): Promise<{ page: Page; app: FrameLocator }> {
  const page = await phones.open({
    viewport: { width: 1100, height: 900 },
    isMobile: false,
    hasTouch: false,
  });
  await page.goto(`${await deskAddress()}/phone/?open=/e2e/app/`);
  const app = page.frameLocator('iframe');
  await app.getByRole('tab', { name: 'Collection' }).click();
  return { page, app };
}

async function signUpWithGoogle(app: FrameLocator, email: string) {
  await app.getByRole('button', { name: 'Sign up with Google' }).click();
  await app.getByLabel('Email', { exact: true }).fill(email);
  await app.getByRole('button', { name: 'Continue' }).click();
}

// The older account is made at the desk first, so that signing in with the same address finds it.
// The import is shown before a username is asked for. The price pattern needs a first digit from 1
// to 9, so the wait goes on while the list still shows $0.
test('the lists of an older account come along when its owner signs in with Google', async () => {
  const email = `${crypto.randomUUID()}@cards.example`;
  await atDesk('older-accounts', { email, password: 'long ago' });
  const { app } = await openDrawnPhone();
  await signUpWithGoogle(app, email);
  await app.getByRole('heading', { name: 'Import Details' }).waitFor();
  await app.getByText('A card from a fair').waitFor();
  await app.getByRole('button', { name: 'Back' }).click();
  await app.getByLabel('New Username', { exact: true }).fill(`old-${crypto.randomUUID().slice(0, 8)}`);
  await app.getByRole('button', { name: "Let's Go!" }).click();
  // Older copies have today's printings, and with them a price as soon as the cards are there.
  await app.getByRole('button', { name: /^Binder, 10 cards, \$[1-9]/ }).waitFor(INSTALLED);
}, 240_000);

test('who has forgotten the password of an older account gets its lists by a mailed code', async () => {
  const email = `${crypto.randomUUID()}@cards.example`;
  // With `verified` set to "no", even the right old password doesn't sign in below. The app asks
  // for a reset instead, and the mailed code proves who owns the address.
  await atDesk('older-accounts', { email, password: 'long ago', verified: 'no' });
  const { app } = await openDrawnPhone();
  // Names are matched exactly here, so that "Verify" or "Send Code" can't find a longer name that
  // contains it.
  const press = (name: string) => app.getByRole('button', { name, exact: true }).click();
  const fill = (label: string, text: string) => app.getByLabel(label, { exact: true }).fill(text);
  await app.getByRole('button', { name: 'Already have an account' }).click();
  await press('Sign in with Email');
  await fill('Email', email);
  await fill('Password', 'long ago');
  await press('Sign in with Email');
  await app.getByText('Your password needs to be reset.').first().waitFor();
  await press('Send Code');
  await app.getByLabel('Code', { exact: true }).waitFor();
  await fill('Code', await codeFor(inject('address'), email));
  await press('Verify');
  await fill('New password (at least 6 characters)', PASSWORD);
  await press('Save New Password');
  await app.getByRole('heading', { name: 'Import Details' }).waitFor();
  await app.getByText('A card from a fair').waitFor();
});

test('a locked app opens to its owner alone, and a notification leads to its screen from any other', async () => {
  // The name also makes up the address. The desk needs it later to send the notice to this very
  // user.
  const username = `cid-${crypto.randomUUID().slice(0, 8)}`;
  const { page, app } = await openDrawnPhone();
  await signUpWithGoogle(app, `${username}@cards.example`);
  await app.getByLabel('New Username', { exact: true }).fill(username);
  await app.getByRole('button', { name: "Let's Go!" }).click();

  await app.getByRole('button', { name: 'Settings', exact: true }).click();
  // Turning the switch on takes a touch of the sensor, which is on the drawn phone. Only then is
  // the switch expected to be on.
  await app.getByRole('switch', { name: 'Use Fingerprint' }).click();
  await page.getByRole('button', { name: 'Touch the sensor' }).click();
  await app.getByRole('switch', { name: 'Use Fingerprint', checked: true }).waitFor();
  await app.getByTestId('notificationsRow').click();
  await page.getByRole('button', { name: 'Allow', exact: true }).click();
  await app.getByTestId('notificationsRow').getByText('On', { exact: true }).waitFor();
  // The notice is sent while the settings are open. Pressing it must close them and show the
  // collection, so the row's disappearance is checked before the new screen.
  await atDesk('notices', { username, kind: 'highlight' });
  await page.getByRole('button', { name: 'Your day' }).click();
  await app.getByTestId('notificationsRow').waitFor({ state: 'hidden' });
  await app.getByText('My Collection').waitFor();

  // A restored app must come back locked. A wrong finger and a cancelled prompt both leave it so.
  await page.getByRole('button', { name: 'Kill and restore' }).click();
  await page.getByRole('button', { name: 'Touch it with a wrong finger' }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await app.getByRole('heading', { name: 'Varnelle is locked' }).waitFor();
  // Makes signing out from the lock screen fail. The app must then say so and stay locked, since
  // opening up would let in someone who hasn't proved to be the owner. The right finger still
  // opens it afterwards.
  await page.route('**/auth/v1/logout*', (route) => route.abort());
  await app.getByTestId('lock-signout').click();
  await app.getByTestId('lock-screen').getByRole('alert').waitFor();
  await app.getByRole('button', { name: 'Unlock' }).click();
  await page.getByRole('button', { name: 'Touch the sensor' }).click();
  await app.getByRole('heading', { name: 'Varnelle is locked' }).waitFor({ state: 'hidden' });
  await app.getByText('My Collection').waitFor();
});
