// An account's life: made on one phone, found again on another, and gone from the first when its user signs out.
import type { BrowserContextOptions, Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { SETTINGS } from '../../server/settings.js';
import { codeFor, PASSWORD } from '../support/account';
import { phonesForThisFile } from '../support/phones';

const address = inject('address');

/**
 * The tests take their phones from this one pool, and each closes its own contexts when it ends.
 */
const phones = phonesForThisFile();

/**
 * Opens the app in a new phone and returns with the Collection tab chosen, where the tests find
 * the sign-up and sign-in buttons. Options go on to the browser context, as for the test that
 * needs service workers.
 */
async function openPhone(options: BrowserContextOptions = {}): Promise<Page> {
  const page = await phones.open(options);
  await page.goto(`${address}/e2e/app/`);
  await openCollection(page);
  return page;
}

/**
 * Waits until the splash is out of the document, not just invisible, before it presses the tab. A
 * reload starts the app over, so the tests call this again after each one.
 */
async function openCollection(page: Page) {
  await page.waitForSelector('#splash', { state: 'detached' });
  await page.getByRole('tab', { name: 'Collection' }).click();
}

/**
 * A name given as a string matches any button whose name contains it, whatever the case, and the
 * click fails if two buttons match. Labels are matched exactly in `fill`, since "Email" would
 * otherwise also find "Enter Email".
 */
const press = (page: Page, name: string) => page.getByRole('button', { name }).click();
const fill = (page: Page, label: string, text: string) => page.getByLabel(label, { exact: true }).fill(text);
/**
 * Waits for the field to be marked invalid, then reads the text of the first element that its
 * aria-describedby names: of "a b" it takes "a". The id goes into an attribute selector because
 * characters such as a colon would need escaping after a "#". It throws if the field has no
 * description.
 */
const fieldSays = async (page: Page, label: string) => {
  const field = page.getByLabel(label, { exact: true });
  await expect.poll(() => field.getAttribute('aria-invalid')).toBe('true');
  const described = await field.getAttribute('aria-describedby');
  return page.locator(`[id="${described!.split(' ')[0]}"]`).textContent();
};
/**
 * Reads the login straight from the app's store in the page. Just these three fields are copied,
 * so that a test can compare them with toEqual whatever else the reducer holds.
 */
const account = (page: Page) =>
  page.evaluate(() => {
    const { isLoggedIn, username, email } = app.store.getState().loginReducer;
    return { isLoggedIn, username, email };
  });
/**
 * The tests poll this until it is made of digits alone. An empty selection or a negative id such
 * as -71 doesn't match that pattern.
 */
const listOf = (page: Page) => page.evaluate(() => app.store.getState().listReducer.selectedListId);
/**
 * Takes what is on the page at this moment without waiting, and gives an empty array if there is
 * nothing.
 */
const notices = (page: Page) => page.locator('[role=status], [role=alert]').allTextContents();

/**
 * The same button name is pressed twice: the first press opens the form and the second submits it.
 * The function returns right after Verify, so callers go on with something that waits, such as
 * filling in the username.
 */
async function signUp(page: Page, email: string) {
  await press(page, 'Sign up with Email');
  await fill(page, 'Enter Email', email);
  await fill(page, 'Create a Password', PASSWORD);
  await press(page, 'Sign up with Email');
  await fill(page, 'Code', await codeOnceMailed(page, email));
  await press(page, 'Verify');
}

/**
 * Eight characters of a random UUID keep names and addresses apart when the tests run again on the
 * same server.
 */
async function signUpWithName(page: Page) {
  const name = `ben-${crypto.randomUUID().slice(0, 8)}`;
  await signUp(page, `${name}@cards.example`);
  await fill(page, 'New Username', name);
  await press(page, "Let's Go!");
}

/**
 * The Code field shows that the app has got as far as asking for a code. Without this wait the
 * mailbox could be read before the sign-up was even sent.
 */
async function codeOnceMailed(page: Page, email: string) {
  await page.getByLabel('Code', { exact: true }).waitFor();
  return codeFor(address, email);
}

test('an account is made once and found on every phone, until its user signs out', async () => {
  const id = crypto.randomUUID().slice(0, 8);
  // Capitals are typed on purpose. The account is expected below with the address in small
  // letters, and the second phone signs in with the capitals again.
  const email = `Ann-${id}@Cards.Example`;
  const phone = await openPhone();
  await signUp(phone, email);
  // The space and the emoji are typed but must not become part of the name: "ann-1a2b3c4d 🃏" is
  // expected as "ann-1a2b3c4d".
  await fill(phone, 'New Username', `ann-${id} 🃏`);
  await press(phone, "Let's Go!");
  const ann = { isLoggedIn: true, username: `ann-${id}`, email: email.toLowerCase() };
  await expect.poll(() => account(phone)).toEqual(ann);
  await expect.poll(() => listOf(phone)).toMatch(/^\d+$/);

  // Without a network the user is still there, and nothing is said about it.
  await phone.route(/\/(auth|rest|functions)\/v1\//, (route) => route.abort('internetdisconnected'));
  // Listening begins before the reload, as the request could otherwise be over before anyone waits
  // for it. It is awaited further down, so that the checks run after the app has really tried the
  // network and not merely before it got round to it.
  const asked = phone.waitForRequest(/\/rest\/v1\/users/);
  await phone.reload();
  await openCollection(phone);
  await asked;
  expect(await account(phone)).toEqual(ann);
  expect((await notices(phone)).join('')).not.toMatch(/connection|expired/i);
  await phone.evaluate(() => app.navigate('Settings'));
  // Signing out without a network must fail with a message and leave the user signed in. The same
  // two presses succeed further down, once the routes are lifted.
  await press(phone, 'Log Out');
  await press(phone, 'OK');
  await phone.getByText('Connection error').first().waitFor();
  expect(await account(phone)).toEqual(ann);

  await phone.unrouteAll();
  const other = await openPhone();
  await press(other, 'Already have an account');
  await press(other, 'Sign in with Email');
  await fill(other, 'Email', email);
  await fill(other, 'Password', PASSWORD);
  await press(other, 'Sign in with Email');
  await expect.poll(() => account(other)).toEqual(ann);

  await press(phone, 'Log Out');
  await press(phone, 'OK');
  await expect.poll(() => account(phone)).toEqual({ isLoggedIn: false, username: '', email: '' });
  // The reload shows that signing out was also stored and isn't just a state in memory. The other
  // phone is checked after it, because signing out here must end this phone's session alone.
  await phone.reload();
  await openCollection(phone);
  await phone.getByText('Create an account!').waitFor();
  expect(await account(other)).toEqual(ann);
  await Promise.all([phone, other].map((page) => page.context().close()));
}, 240_000);

test('a session that is ended elsewhere asks its user to sign in again, with what they had', async () => {
  const page = await openPhone();
  const email = `${crypto.randomUUID()}@cards.example`;
  await signUp(page, email);
  const username = `liv-${crypto.randomUUID().slice(0, 8)}`;
  await fill(page, 'New Username', username);
  await press(page, "Let's Go!");
  // The list's id shows that the new account is set up, so that the session isn't ended in the
  // middle of that.
  await expect.poll(() => listOf(page)).toMatch(/^\d+$/);
  // Leaves the Collection tab. No tab is pressed again before "Sign in with Email" below, so the
  // app itself has to bring its user to the form.
  await page.getByRole('tab', { name: 'Sets' }).click();
  // Speaks to the auth service from the test, past the app, as another device would. The password
  // request has no token yet and passes an empty one; the logout then needs the access token from
  // its answer.
  const ask = (path: string, token: string, body?: object) =>
    fetch(`${address}/auth/v1/${path}`, {
      method: 'POST',
      headers: {
        apikey: SETTINGS.VARNELLE_BACKEND_KEY.default,
        'content-type': 'application/json',
        authorization: `Bearer ${token}`,
      },
      body: JSON.stringify(body),
    });
  // Signs out everywhere. Any later request of the app may be the one that notices.
  const elsewhere = await ask('token?grant_type=password', '', { email, password: PASSWORD });
  await ask('logout?scope=global', (await elsewhere.json()).access_token);

  // Makes the app sync now, so that at least one request meets the ended session. Otherwise the
  // test would depend on when the app next has something to ask.
  await page.evaluate(() => {
    app.store.dispatch({ type: 'SYNC_USER_DATA_SAGA', reason: 'foreground', done: undefined });
  });
  await page.getByText('Your session expired. Please sign in again.').first().waitFor();
  await press(page, 'Sign in with Email');
  await fill(page, 'Email', email);
  await fill(page, 'Password', PASSWORD);
  await press(page, 'Sign in with Email');
  // The username is back although nobody typed it again, so this is the old account and not a new
  // one.
  await expect.poll(() => account(page)).toEqual({ isLoggedIn: true, username, email });
  await page.getByRole('button', { name: /^My Collection, 0 cards/ }).waitFor();
  await page.context().close();
});

test('signing out waits for what is on its way, and asks before any of it is lost', async () => {
  const page = await openPhone();
  await signUpWithName(page);
  await expect.poll(() => listOf(page)).toMatch(/^\d+$/);

  // A gate for the save: the route holds it until `arrive` is called. The function given to a
  // promise runs at once, so `arrive` is already the real resolve before any request can come.
  let arrive = () => {};
  const arrived = new Promise<void>((resolve) => (arrive = resolve));
  await page.route('**/rest/v1/collections?*', async (route) => {
    // Holds back the creation of the list alone. Other requests to the same table pass, so the app
    // goes on working while the save is under way.
    if (route.request().method() === 'POST') await arrived;
    await route.continue();
  });
  await press(page, 'Create New List');
  await fill(page, 'Name Your List', 'Trades');
  await press(page, 'Save');
  await press(page, 'Settings');
  await press(page, 'Log Out');
  await press(page, 'OK');
  // The first attempt to sign out is taken back while the save still hangs. The dialog must close
  // and the user must still be signed in before the second attempt begins.
  await press(page, 'Stay logged in');
  await page.getByRole('alertdialog').waitFor({ state: 'hidden' });
  expect(await account(page)).toMatchObject({ isLoggedIn: true });

  await press(page, 'Log Out');
  await press(page, 'OK');
  await page.getByRole('alertdialog').getByText('Saving your latest changes…').waitFor();
  // Waits for the answer from before the gate opens, since a quick answer could come between
  // `arrive` and a later wait.
  const saved = page.waitForResponse(
    (answer) => answer.request().method() === 'POST' && answer.url().includes('/collections?'),
  );
  arrive();
  expect((await saved).ok()).toBe(true);
  // Nothing is pressed after the save has arrived: the sign-out that was waiting has to finish by
  // itself.
  await expect.poll(() => account(page)).toMatchObject({ isLoggedIn: false });
  await page.context().close();
});

test('a photo is kept where it can leave the device with its user', async () => {
  const page = await openPhone({ serviceWorkers: 'allow' });
  // A worker sees a page's requests only once it controls that page. Without this wait the photo
  // could be fetched past the worker.
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await signUpWithName(page);
  // The wait is set up before the press that opens the chooser, and awaited after it, so the event
  // can't be missed.
  const choosing = page.waitForEvent('filechooser');
  await press(page, 'Change your profile photo');
  await (await choosing).setFiles('public/icon-512.png');
  await press(page, 'Use photo');
  const photo = (await page.locator('img[src*="/avatars/"][data-loaded]').getAttribute('src'))!;
  // Looks for the photo in both places that could hold it. caches.match searches the Cache
  // Storage, which the app's code can manage. The fetch with only-if-cached asks the browser's
  // HTTP cache without going to the network; it has to be same-origin, and it may reject when
  // nothing is there, which counts as no copy.
  const copies = () =>
    page.evaluate(async (photo) => {
      const inBrowser = fetch(photo, { cache: 'only-if-cached', mode: 'same-origin' }).catch(() => undefined);
      return { app: Boolean(await caches.match(photo)), browser: Boolean((await inBrowser)?.ok) };
    }, photo);
  // The app's copy is the one wanted, because a script can delete it at sign-out. A script has no
  // such hold on the HTTP cache, so a copy there could outlive the user's session.
  await expect.poll(copies).toEqual({ app: true, browser: false });

  await press(page, 'Settings');
  await press(page, 'Log Out');
  await press(page, 'OK');
  await expect.poll(copies).toEqual({ app: false, browser: false });
  await page.context().close();
});

test('what is wrong is said at its field, and what was typed stays', async () => {
  const page = await openPhone();
  const email = `${crypto.randomUUID()}@cards.example`;
  // The first call opens the form and later ones submit it, as the button has the same name in
  // both places.
  const submit = () => press(page, 'Sign up with Email');
  await submit();
  await fill(page, 'Enter Email', 'nobody');
  await submit();
  expect(await fieldSays(page, 'Enter Email')).toBe('Please check the email is valid');
  await fill(page, 'Enter Email', email);
  // Each password breaks a different rule. "12345" is one character short of six. "é" takes two
  // bytes in UTF-8, so 37 of them make 74 bytes, over the limit of 72 although they are only 37
  // characters. "password" has a fitting length and is refused for being known.
  for (const [password, complaint] of [
    ['12345', 'Password is invalid! Minimum 6 characters'],
    ['é'.repeat(37), 'Password is too long. Use at most 72 characters (fewer with accents or emoji).'],
    ['password', 'This password has appeared in a data breach. Please choose a different one.'],
  ] as const) {
    await fill(page, 'Create a Password', password);
    await submit();
    expect(await fieldSays(page, 'Create a Password')).toBe(complaint);
    expect(await page.getByLabel('Create a Password').inputValue()).toBe(password);
  }
  await fill(page, 'Create a Password', PASSWORD);
  await submit();
  const first = await codeOnceMailed(page, email);
  // Turns each digit into 9 minus itself, so 123456 becomes 876543. No digit is its own
  // counterpart, so the result has the right form but differs from the real code in every place.
  const wrong = first.replace(/./g, (digit) => String(9 - Number(digit)));
  await fill(page, 'Code', wrong);
  await press(page, 'Verify');
  expect(await fieldSays(page, 'Code')).toBe('That code is wrong or expired. Please try again.');
  const typed = page.getByLabel('Code', { exact: true });
  expect(await typed.inputValue()).toBe(wrong);
  await press(page, 'Resend code');
  // Asking for a new code empties the field and takes its complaint away, unlike a failed attempt,
  // which keeps what was typed.
  await expect.poll(() => typed.inputValue()).toBe('');
  expect(await typed.getAttribute('aria-invalid')).not.toBe('true');
  // The server answers before it has sent the mail.
  await expect.poll(() => codeFor(address, email)).not.toBe(first);
  await fill(page, 'Code', await codeFor(address, email));
  await press(page, 'Verify');
  // This name is refused and no other is chosen, so the account stays without a username from here
  // on. Its address is confirmed, though, which the second phone relies on.
  await fill(page, 'New Username', 'varnelle');
  await press(page, "Let's Go!");
  expect(await fieldSays(page, 'New Username')).toBe("That username isn't allowed. Please choose another.");
  await page.context().close();

  const other = await openPhone();
  await press(other, 'Sign up with Email');
  await fill(other, 'Enter Email', email);
  await fill(other, 'Create a Password', PASSWORD);
  await press(other, 'Sign up with Email');
  expect(await fieldSays(other, 'Enter Email')).toBe('Account already exists! Please go to login.');

  await press(other, 'Already have an account');
  await press(other, 'Forgot Password');
  await fill(other, 'E-mail Address', email);
  await press(other, 'Send Code');
  await fill(other, 'Code', await codeOnceMailed(other, email));
  await press(other, 'Verify');
  await fill(other, 'New password (at least 6 characters)', 'another card in the hand');
  // The code is used up when the network fails. The form must still work without it, also after a look at another tab.
  await other.route('**/auth/v1/user', (route) => route.abort('internetdisconnected'));
  await press(other, 'Save New Password');
  await other.getByText('Connection error').first().waitFor();
  await other.unrouteAll();
  await other.getByRole('tab', { name: 'Search' }).click();
  await other.getByRole('tab', { name: 'Collection' }).click();
  await press(other, 'Save New Password');
  // Compares the login and the address alone, since this account never got a username.
  await expect.poll(() => account(other)).toMatchObject({ isLoggedIn: true, email });
  await other.context().close();
});

test('an account elsewhere opens the same account on every phone, also after it got a password and another address', async () => {
  const email = `${crypto.randomUUID()}@cards.example`;
  // Used for the first sign-up and for the later sign-in alike. The button reads the same for
  // both, and the address is the original one each time.
  const signIn = async (page: Page) => {
    await press(page, 'Sign up with Google');
    await fill(page, 'Email', email);
    await press(page, 'Continue');
  };
  const phone = await openPhone();
  await signIn(phone);
  const name = `eve-${crypto.randomUUID().slice(0, 8)}`;
  await fill(phone, 'New Username', name);
  await press(phone, "Let's Go!");
  const eve = { isLoggedIn: true, username: name, email };
  await expect.poll(() => account(phone)).toEqual(eve);

  await press(phone, 'Settings');
  await press(phone, 'Change/Set Password');
  await press(phone, 'Send Code');
  await fill(phone, 'Code', await codeOnceMailed(phone, email));
  await press(phone, 'Verify');
  await fill(phone, 'New password (at least 6 characters)', PASSWORD);
  await press(phone, 'Save New Password');
  await press(phone, `Email: ${email}`);
  // The address changes only after two codes: the first is taken from the mail to the new address,
  // the second from the mail to the old one.
  const moved = `moved-${email}`;
  await fill(phone, 'Confirm Password', PASSWORD);
  await fill(phone, 'New Email Address', moved);
  await press(phone, 'Go!');
  await fill(phone, 'Code', await codeOnceMailed(phone, moved));
  await press(phone, 'Verify');
  await phone.getByText('First code accepted. One more to go.').waitFor();
  // The Code field is already on the page from the step before, so there is nothing to wait for
  // and the mailbox is asked directly.
  await fill(phone, 'Code', await codeFor(address, email));
  await press(phone, 'Verify');
  await expect.poll(() => account(phone)).toEqual({ ...eve, email: moved });
  await phone.context().close();

  const other = await openPhone();
  // Signs in with the old address at Google and must reach the account that now has the new one.
  // So the account is found by its link to Google and not by comparing addresses.
  await signIn(other);
  await expect.poll(() => account(other)).toEqual({ ...eve, email: moved });
  await other.context().close();
});
