// What the app is for, once in Firefox.
import { expect, inject, onTestFinished, test } from 'vitest';
import { findFirefox } from '../../scripts/browser.mjs';
import { codeFor, PASSWORD } from '../support/account';
import { INSTALLED } from '../support/downloads';
import { openFirefox } from '../support/firefox';
import { startOwnServer } from '../support/product';

// Follows one card through Firefox: first run, search, sign-up, adding it, a reload in the middle
// of saving, and a reload without a server. Each stage builds on the state that the one before has
// left, so their order is fixed. The test has a server of its own because it makes that server
// slow and finally stops it. Where no Firefox is found, the test is skipped.
test.skipIf(!findFirefox())(
  'a card is found, collected and kept, whatever becomes of the page and the server',
  async () => {
    const { address, stop } = await startOwnServer(inject('program'));
    // Ends the server even if a step fails. After a full run this is the second call, so stop has
    // to bear being called twice.
    onTestFinished(stop);
    const page = await openFirefox();
    const button = (name: string | RegExp) => page.getByRole('button', { name });
    const tab = (name: string) => page.getByRole('tab', { name });
    const write = async (field: string, text: string) => {
      await page.getByLabel(field, { exact: true }).click();
      await page.keyboard.type(text);
    };

    await page.goto(address);
    await button("Let's go").click();
    await button('Continue').click();
    await button('Not now').click();
    // The page with the downloads is left out when they have ended by now.
    const onwards = button('Continue').and(page.locator(':enabled'));
    // Waits for whichever comes: an enabled Continue, or the tabs if that page was left out.
    // Playwright refuses to click when both match, hence first().
    await onwards.or(tab('Sets')).first().click(INSTALLED);

    await tab('Search').click();
    await page.getByRole('searchbox').click();
    await page.keyboard.type('pikachu');
    await button(/^Pikachu/)
      .first()
      .click();

    await button('Log in or sign up to track your collection.').click();
    await button('Sign up with Email').click();
    const email = `${crypto.randomUUID()}@cards.example`;
    await write('Enter Email', email);
    await write('Create a Password', PASSWORD);
    await button('Sign up with Email').click();
    await page.getByLabel('Code').waitFor();
    await write('Code', await codeFor(address, email));
    await button('Verify').click();
    await button('Change list. Current: My Collection').waitFor();
    await tab('Collection').click();
    // The first eight characters of the address are the first group of its random UUID, so another
    // run hardly gets the same name.
    await write('New Username', `ash-${email.slice(0, 8)}`);
    await button("Let's Go!").click();
    await button(/^My Collection, 0 cards/).waitFor();

    // Firefox ends the request before it tells the page that it goes.
    const fault = {
      kind: 'delay',
      path: '/rest/v1/rpc/upsert_collection_items',
      times: '1',
      milliseconds: '5000',
    };
    // The fault has to be in place before the card is added, so that the reload finds the saving
    // request still waiting.
    const { status } = await fetch(`${address}/desk/faults`, { method: 'POST', body: JSON.stringify(fault) });
    expect(status).toBeLessThan(400);
    await tab('Search').click();
    await button('Add Normal').click();
    await page.reload();
    const collected = button(/^My Collection, 1 card/);
    await tab('Collection').click();
    await collected.waitFor();

    // Without an active service worker, nothing could answer the reload once the server has
    // stopped. The registration can't be sent out of the page, so void drops it.
    await page.evaluate(async () => void (await navigator.serviceWorker.ready));
    await stop();
    await page.reload();
    await tab('Collection').click();
    await collected.waitFor();
    await page.getByText(/^You're offline/).waitFor();
  },
  600_000,
);
