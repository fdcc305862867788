// What the app is for, in one go: from a fresh phone to the first collected card, found on a second phone, and nothing
// of its owner left on the first once they have signed out.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserContext, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { codeFor, PASSWORD } from '../support/account';
import { launch, launchWithProfile, PHONE } from '../support/browser';
import { holdDownloads, INSTALLED } from '../support/downloads';
import { arriveAtPage } from '../support/firstRun';
import { prepareCards } from '../support/phoneWithCards';
import { tracesOf } from '../support/traces';

const address = inject('address');
/** English texts, but Germany's currency and way of writing numbers. */
const IN_GERMANY = { locale: 'en-DE', serviceWorkers: 'block' } as const;
const BACKEND = /\/(auth|rest|functions)\/v1\//;

let folder: string;
let phone: BrowserContext;
let page: Page;
beforeAll(async () => {
  // On a disk the cards are installed several times as fast as in a window that keeps nothing.
  folder = await mkdtemp(join(tmpdir(), 'varnelle-first-card-'));
  phone = await launchWithProfile(folder, IN_GERMANY);
  page = await phone.newPage();
});
afterAll(async () => {
  await phone.close();
  await rm(folder, { recursive: true });
});

const button = (name: string | RegExp, on = page) => on.getByRole('button', { name });
const field = (name: string, on = page) => on.getByLabel(name, { exact: true });
const tab = (name: string, on = page) => on.getByRole('tab', { name });
/** Uses the keyboard, since scrolling down a card hides the tab bar from fingers. */
const openTab = (name: string) => tab(name).press('Enter');

const slowDownBackend = () =>
  phone.route(BACKEND, async (route) => {
    await wait(250);
    await route.continue();
  });

/** The button of the list with both copies, at 12.50 each. */
const COLLECTED = /^My Collection, 2 cards, €25$/;

async function passWelcome() {
  const letCome = await holdDownloads(page);
  await page.goto(address);
  await button("Let's go").tap();
  await arriveAtPage(page);
  await button('Continue').tap();
  await arriveAtPage(page);
  await button('Not now').tap();
  await arriveAtPage(page);
  expect(await page.getByRole('progressbar').count()).toBe(3);
  letCome();
  await button('Continue').click(INSTALLED);
}

async function signUp(email: string) {
  await button('Sign up with Email').tap();
  await field('Enter Email').fill(email);
  await field('Create a Password').fill(PASSWORD);
  await button('Sign up with Email').tap();
  await field('Code').waitFor();
  await field('Code').fill(await codeFor(address, email));
  await button('Verify').tap();
}

async function findOnAnotherPhone(email: string) {
  const browser = await launch();
  const other = await (await browser.newContext({ ...PHONE, ...IN_GERMANY })).newPage();
  // Without a catalogue the app would first fetch one.
  await prepareCards(other, address, 'SELECT 1');
  await other.goto(`${address}/e2e/app/`);
  await tab('Collection', other).tap();
  await button('Already have an account', other).tap();
  await button('Sign in with Email', other).tap();
  await field('Email', other).fill(email);
  await field('Password', other).fill(PASSWORD);
  await button('Sign in with Email', other).tap();
  await button(COLLECTED, other).waitFor();
  await browser.close();
}

async function describeEntry() {
  await page.getByRole('radio', { name: 'In 1 List' }).tap();
  await button(/quantity: 2/).tap();
  const sheet = page.getByTestId('collection-entry-sheet');
  await sheet.getByRole('button', { name: 'Lightly Played' }).tap();
  await sheet.getByRole('button', { name: 'Card language: English' }).tap();
  await page.getByRole('menuitemradio', { name: 'German' }).tap();
  await sheet.getByRole('radio', { name: 'Graded', exact: true }).tap();
  await sheet.getByRole('button', { name: 'PSA' }).tap();
  await sheet.getByRole('switch', { name: 'My own value' }).tap();
  await sheet.getByRole('textbox', { name: 'Fixed value' }).fill('12,50');
  await sheet.getByRole('button', { name: 'Save' }).tap();
  await sheet.waitFor({ state: 'hidden' });
  await button(/PSA 9 MINT · German .*quantity: 2/).waitFor();
}

/** Adds a copy that can't be sent: it waits for the backend, and from then on nothing more is taken. */
async function addWithoutBackend() {
  const offline = page.getByText("You're offline. You see what is saved on this device.");
  await phone.route(BACKEND, (route) => route.abort('connectionrefused'));
  await button('Add Normal').tap();
  await openTab('Collection');
  await offline.waitFor();
  await openTab('Sets');
  await button('Add Normal').tap();
  await page.getByText("You're offline. Your change wasn't saved.").first().waitFor();
  await button('Edit Normal count, currently 1').waitFor();
  await openTab('Collection');
  await phone.unroute(BACKEND);
  await slowDownBackend();
  await button('Refresh').press('Enter');
  await offline.waitFor({ state: 'hidden' });
  await openTab('Sets');
}

/** Adds a card as somebody without an account, who has to create one on the way. */
async function collectFirstCard({ isCutOff = false } = {}) {
  const id = crypto.randomUUID().slice(0, 8);
  const email = `Eva-${id}@Cards.Example`;
  await button(/^Wild Coast, /).tap();
  await button(/^Red Cliffs, /).tap();
  await button(/#1\//).tap();
  await button('Log in or sign up to track your collection.').tap();
  await signUp(email);
  await button('Change list. Current: My Collection').waitFor();

  await openTab('Collection');
  await field('New Username').fill(`eva-${id}`);
  await button("Let's Go!").tap();
  await button(/^My Collection, 0 cards/).waitFor();

  await openTab('Sets');
  if (isCutOff) await addWithoutBackend();
  else await button('Add Normal').tap();
  await button('Add Normal').tap();
  await describeEntry();
  await openTab('Collection');
  await button(COLLECTED).waitFor();
  await page.reload();
  await openTab('Collection');
  await button(COLLECTED).tap();
  await button(/#1\//).waitFor();
  await button('Back').tap();
  await findOnAnotherPhone(email);

  const traces = ['My Collection', `eva-${id}`, email.toLowerCase()];
  await expect.poll(() => tracesOf(page, traces)).not.toEqual([]);
  await button('Settings').tap();
  await button('Log Out').tap();
  await button('OK').tap();
  await button('Log in').waitFor();
  await expect.poll(() => tracesOf(page, traces)).toEqual([]);
}

test('a card is collected on a fresh phone, found on another one, and gone with its owner', async () => {
  await passWelcome();
  await collectFirstCard();
}, 240_000);

test('the next owner of the phone does the same over a slow backend that is out of reach for a moment', async () => {
  await slowDownBackend();
  await page.goto(address);
  await collectFirstCard({ isCutOff: true });
}, 240_000);
