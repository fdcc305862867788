// Ways through the app: tabs, screens above them, and links from outside.
import type { BrowserContext, Locator, Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import type { AppAction } from '@app/actions';
import type { DeviceAtStart } from '@platform/device';
import { drag } from '../support/finger';
import { phonesForThisFile } from '../support/phones';

/**
 * Drives the app's test page through tabs, stacked screens, links and restarts, and judges by the
 * heading in front or by the navigation state. Each test has a fresh context, and its pages share
 * storage, so closing one page and opening another acts as a new start. openApp hands over what
 * the device reports and returns once the splash screen has gone. With '?first-run',
 * finishFirstRun has to follow before the tabs can be reached. Presses and gestures go through the
 * page; back and links from outside are sent through the global device.
 */
const address = `${inject('address')}/e2e/app/`;
/**
 * Links count as the app's own when they carry this origin, so the tests build them from it.
 */
const HOST = inject('address');

const phones = phonesForThisFile();
let context: BrowserContext;
beforeEach(async () => {
  context = await phones.start();
  // No way here needs the cards, and installing them takes a core for a while.
  await context.route('**/data-files/**', () => {});
});

async function openApp(atStart: DeviceAtStart = {}, search = ''): Promise<Page> {
  const page = await context.newPage();
  // Has to be set before the app's scripts read it. It is set again with every reload of this
  // page.
  await page.addInitScript((given) => (globalThis.deviceAtStart = given), atStart);
  await page.goto(address + search);
  await page.waitForSelector('#splash', { state: 'detached' });
  return page;
}

async function finishFirstRun(page: Page) {
  await page.click(`text=Let's go`);
  // The next page's heading has the focus once its animation has ended.
  await page.waitForSelector('h1:focus');
  // Only the first page is gone through by hand; the test page's own handle ends the rest.
  await page.evaluate(() => app.finishFirstRun());
}

const tab = (page: Page, name: string) => page.getByRole('tab', { name });
/** The heading of the screen in front. Others are hidden, or on their way out. */
const heading = (page: Page) => page.locator('[data-scene]:not([inert]) h1:visible').last();
/**
 * Many headings here contain the route's params as JSON, so a piece such as '"cardId":"3"' shows
 * which card is open.
 */
const expectHeading = (page: Page, text: string) =>
  expect.poll(() => heading(page).textContent()).toContain(text);
const pressBack = (page: Page) => page.evaluate(() => void device.send('back', undefined));
const sendLink = (page: Page, link: string) => page.evaluate((link) => void device.send('link', link), link);
/**
 * The bar counts as away once its upper edge has reached the bottom of the window.
 */
const barIsAway = (page: Page) =>
  page.locator('[role=tablist]').evaluate((bar) => bar.getBoundingClientRect().top >= innerHeight);

test('each tab keeps its own history, its fields and its place', async () => {
  const page = await openApp();
  await page.getByText('Card 3 of Sets').click();
  await expectHeading(page, '"cardId":"3"');
  await page.getByLabel('Thoughts').fill('mint');

  await tab(page, 'Search').click();
  await page.getByLabel('Note in Search').fill('holo');
  // The wheel scrolls what is under the pointer, so the pointer is moved over the list first.
  await page.mouse.move(100, 400);
  await page.mouse.wheel(0, 2000);
  await page.getByText('Card 35 of Search').click();
  await expectHeading(page, '"cardId":"35"');

  await tab(page, 'Sets').click();
  await expectHeading(page, '"cardId":"3"');
  expect(await page.getByRole('textbox', { name: 'Thoughts' }).inputValue()).toBe('mint');
  await page.getByRole('button', { name: 'Back' }).click();
  await expectHeading(page, 'Sets');
  // The focus goes back to the row that had opened the card, so users of a keyboard go on where
  // they were.
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('Card 3 of Sets');

  await tab(page, 'Search').click();
  await expectHeading(page, '"cardId":"35"');
  // A press on the tab that is open leads back to its first screen, which is as it was left.
  await tab(page, 'Search').click();
  await page.getByText('Card 35 of Search').waitFor();
  expect(await page.getByRole('textbox', { name: 'Note in Search' }).inputValue()).toBe('holo');
});

test('the tab bar makes room while a list goes up, and is back for every new screen', async () => {
  const page = await openApp();
  await page.mouse.move(100, 400);
  await page.mouse.wheel(0, 600);
  await expect.poll(() => barIsAway(page)).toBe(true);
  // Going back by 200 of the 600 pixels is enough to bring the bar back, far from the top of the
  // list.
  await page.mouse.wheel(0, -200);
  await expect.poll(() => barIsAway(page)).toBe(false);
  await page.mouse.wheel(0, 600);
  await expect.poll(() => barIsAway(page)).toBe(true);
  await page.getByText('Card 14 of Sets').click();
  await expect.poll(() => barIsAway(page)).toBe(false);

  // The content above the rows grows while another screen is in front, and moves the rows.
  const note = page.locator('[aria-label="Note in Sets"]');
  const offset = () =>
    note.evaluate((field) => {
      let list: Element = field;
      // Climbs from the field to the nearest ancestor that scrolls. Without one, parentElement
      // would end at null and the next round would throw.
      while (getComputedStyle(list).overflowY !== 'auto') list = list.parentElement!;
      return list.scrollTop;
    });
  const before = await offset();
  await note.evaluate((field) => void (field.style.height = '300px'));
  await pressBack(page);
  // The field grows above the visible rows, so the list has to scroll on by about as much to keep
  // the same rows in view.
  await expect.poll(offset).toBeGreaterThan(before + 200);
  // Three frames give an animation that the shifted list might set off time to begin; the loop
  // then waits for its end. Looking at once could miss a bar that is just about to leave.
  await page.locator('[role=tablist]').evaluate(async (bar) => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    for (let frames = 0; frames < 3; frames++) await frame();
    while (bar.getAnimations().length > 0) await frame();
  });
  // Not polled on purpose: the scrolling came from the app's own correction, so the bar must not
  // have left.
  expect(await barIsAway(page)).toBe(false);

  await drag(page, [200, 600], [200, 200]);
  await expect.poll(() => barIsAway(page)).toBe(true);
  // The browser ignores the wheel until the scrolling by finger has come to rest.
  const last = page.getByText('Card 1000 of Sets');
  // The comma expression turns the wheel again with each try and then tells whether the last row
  // is visible.
  await expect.poll(async () => (await page.mouse.wheel(0, 100_000), last.isVisible())).toBe(true);
  await expect.poll(() => barIsAway(page)).toBe(false);
  const lastRow = await page.getByText('Card 1000 of Sets').boundingBox();
  const bar = await page.locator('[role=tablist]').boundingBox();
  // At the end of the list the bar is back, and the last row has to end above it instead of lying
  // underneath.
  expect(lastRow!.y + lastRow!.height).toBeLessThanOrEqual(bar!.y);
});

test('only what is in front is drawn, and only when it has changed', async () => {
  // openApp isn't used here, because the counting script has to be in place before React loads.
  const page = await context.newPage();
  // Pretends to be React's developer tools, which are told of everything that is drawn.
  await page.addInitScript(() => {
    const tools = {
      drawings: 0,
      supportsFiber: true,
      inject: () => 1,
      // React calls this after each commit, so drawings counts every update of the document,
      // whichever component caused it.
      onCommitFiberRoot: () => tools.drawings++,
    };
    // The hook is a copy of tools, but its onCommitFiberRoot still raises the count in the
    // original, which is the object that dispatch reads later.
    Object.assign(globalThis, {
      __REACT_DEVTOOLS_GLOBAL_HOOK__: { ...tools, onCommitFiberUnmount() {} },
      tools,
    });
  });
  await page.goto(address);
  await page.getByText('Card 1 of Sets').waitFor();
  await tab(page, 'Search').click();
  await page.getByText('Card 1 of Search').waitFor();

  const dispatch = (action: AppAction, times = 1) =>
    page.evaluate(
      async ([action, times]) => {
        const { tools } = globalThis as unknown as { tools: { drawings: number } };
        // Three counts: all commits, then the drawings of the Search and Sets screens. Subtracting
        // the first reading leaves what the dispatched actions have caused.
        const count = () => [tools.drawings, app.drawn.Search!, app.drawn.Sets!];
        const before = count();
        for (let time = 0; time < times; time++) app.store.dispatch(action);
        // In the next idle moment, everything that the change leads to has been drawn.
        await new Promise((resolve) => requestIdleCallback(resolve));
        const [drawings, search, sets] = count().map((after, index) => after - before[index]!);
        return { drawings, search, sets };
      },
      [action, times] as const,
    );
  // Retried, since work that the start has put off may also draw something meanwhile.
  await expect
    .poll(() => dispatch({ type: 'TOGGLE_THEME', isDark: false }, 100))
    .toEqual({ drawings: 0, search: 0, sets: 0 });
  // Search is in front and is drawn once, while Sets behind it isn't drawn at all.
  expect(await dispatch({ type: 'TOGGLE_ABOUT_EXPANDED' })).toMatchObject({ search: 1, sets: 0 });
});

test('a finger from the edge leads back, and one from the top refreshes', async () => {
  const page = await openApp();
  await drag(page, [200, 150], [200, 450]);
  await expectHeading(page, 'refreshed 1');

  await page.getByText('Card 3 of Sets').click();
  await expectHeading(page, 'cardId');
  // Starts at the edge but goes 55 pixels across and 300 down, so it counts as scrolling and the
  // card stays. The next drag goes 295 across and 10 down, and leads back.
  await drag(page, [5, 400], [60, 700]);
  await expectHeading(page, 'cardId');
  await drag(page, [5, 400], [300, 410]);
  await expectHeading(page, 'Sets');
});

test('the second tap of a double tap counts for nothing on the screen that the first has opened or brought back', async () => {
  const page = await openApp();
  // The row opens the card, and "Enough" on the card's screen brings the list back, so the two
  // presses form a double tap across a change of screens.
  const [row, enough] = ['Card 3 of Sets', 'Enough'].map((name) => page.getByRole('button', { name }));
  /** Presses at a given time, since real presses may be too slow on a busy machine. */
  const press = (button: Locator, at: number, { x = 200, detail = 1 } = {}) =>
    button.evaluate(
      (element, { at, x, detail }) => {
        // A press by key has no place and no pointer type, so both are left out when detail is 0.
        const place = detail ? { clientX: x, clientY: 300, pointerType: 'touch' } : {};
        const event = new PointerEvent('click', { bubbles: true, cancelable: true, detail, ...place });
        // The timeStamp of an event is read-only, so an own property covers it. The app then sees
        // the chosen time, however slowly the machine runs.
        Object.defineProperty(event, 'timeStamp', { value: at });
        element.dispatchEvent(event);
      },
      { at, x, detail },
    );
  const front = () => page.evaluate(() => app.navigationRef.getCurrentRoute()!.name);

  let now = 0;
  // Each entry tells how many milliseconds after the first press the second comes, and whether it
  // counts. At the same place, 90 and 300 are ignored and 400 counts; 90 also counts when the
  // press is 120 pixels away, at 320 instead of 200.
  for (const [{ after, ...second }, counts] of [
    [{ after: 90 }, false],
    [{ after: 300 }, false],
    [{ after: 400 }, true],
    [{ after: 90, x: 320 }, true],
    // Presses by keys and screen readers have the detail 0.
    [{ after: 90, detail: 0 }, true],
  ] as const) {
    // Ten seconds lie between rounds, so no press forms a pair with one from the round before.
    now += 10_000;
    await press(row!, now);
    await expectHeading(page, 'cardId');
    await press(enough!, now + after, second);
    // Read at once, without polling: an ignored press leaves 'Card' in front, and one that counts
    // has already changed the route to 'Sets'.
    expect(await front(), JSON.stringify({ after, ...second })).toBe(counts ? 'Sets' : 'Card');
    // An ignored press leaves the card open, so one that is late enough brings the list back for
    // the next round.
    if (!counts) await press(enough!, now + 2000);
    await expectHeading(page, 'Sets');
  }
  await press(row!, now + 5000);
  await expectHeading(page, 'cardId');
  await press(enough!, now + 7000);
  await expectHeading(page, 'Sets');
  // Only 200 ms after "Enough" has brought the list back, so this press belongs to a double tap
  // and must not open the card again.
  await press(row!, now + 7200);
  expect(await front()).toBe('Sets');
});

test('navigation from outside the screens tells the truth', async () => {
  const page = await openApp({}, '?first-run');
  const navigate = (name: string, params?: object) =>
    page.evaluate(([name, params]) => app.navigate(name, params), [name, params] as const);
  // During the first run there is no such screen to go to, and the answer has to say so instead of
  // claiming success.
  expect(await navigate('Settings')).toBe(false);
  await finishFirstRun(page);

  expect(await navigate('Settings')).toBe(true);
  await expectHeading(page, 'Settings');
  // "Artists" belongs to a tab that hasn't been open yet, and a screen above the tabs is in front.
  expect(await navigate('Artists')).toBe(true);
  await expectHeading(page, 'Artists');
  await pressBack(page);
  // Back from "Artists" leads to the first screen of its tab, although that tab was never opened
  // by hand. Settings, which was in front before, is gone.
  await expectHeading(page, 'Search');

  for (const [name, params] of [
    ['Nowhere', undefined],
    // Only signed-in users have this screen.
    ['Trades', undefined],
    ['Tabs', { screen: 'UserTab', params: { screen: 'CollectionList' } }],
  ] as const) {
    expect(await navigate(name, params), name).toBe(false);
  }
  // The refused calls have left the screen as it was.
  await expectHeading(page, 'Search');
});

test('a link that came too early opens once, above the first screen of its tab', async () => {
  // Two links arrive before the tabs exist, card 11 at launch and card 12 a little later. Only the
  // later one opens, and one step back reaches Sets, so card 11 doesn't lie underneath.
  const page = await openApp({ launch: { link: `${HOST}/card/11` } }, '?first-run');
  await sendLink(page, `${HOST}/card/12`);
  await finishFirstRun(page);
  await expectHeading(page, '"cardId":"12"');
  await pressBack(page);
  await expectHeading(page, 'Sets');

  await sendLink(page, 'varnelle://widget/card/13');
  await expectHeading(page, '"itemId":"13"');
  // Scheme and host may be written in capitals. The username in the query must not replace the one
  // from the path, so 'mira' stays; the 4 becomes a number, and k is passed on.
  await sendLink(page, `${HOST.toUpperCase()}/u/mira/l/4?k=secret&username=eve`);
  await expectHeading(page, 'List');
  const route = await page.evaluate(() => app.navigationRef.getCurrentRoute());
  expect(route).toMatchObject({ name: 'PublicList', params: { username: 'mira', listId: 4, k: 'secret' } });
});

test('a link to a card or a set that there isn’t opens the screen that says so', async () => {
  const page = await openApp();
  await sendLink(page, `${HOST}/card/abc`);
  await expectHeading(page, '"cardId":"abc"');
  await sendLink(page, `${HOST}/set/abc`);
  await page.getByText('Set not found').waitFor();
});

test('a page that was opened at a link forgets it, also in the steps that lead back', async () => {
  const page = await context.newPage();
  // The product's own host serves the app at every address.
  await page.route('**/card/11*', async (route) => {
    // Answers the card's address with the document of the test page, while the browser's address
    // stays that of the link.
    const response = await route.fetch({ url: address });
    await route.fulfill({ response });
  });
  // The itemId in the query is there to be ignored: the heading mustn't show it among the params.
  await page.goto(`${inject('address')}/card/11?first-run&itemId=12`);
  await finishFirstRun(page);
  await expectHeading(page, '"cardId":"11"');
  expect(await heading(page).textContent()).not.toContain('itemId');
  await page.evaluate(() => history.back());
  await expectHeading(page, 'Sets');
  // The entry that the browser goes back to must not hold the link either, or a reload there would
  // open the card again.
  expect(await page.evaluate(() => location.pathname)).toBe('/');
});

test('links that are not ours, or make no sense, change nothing', async () => {
  const page = await openApp();
  await page.getByText('Card 3 of Sets').click();
  await expectHeading(page, '"cardId":"3"');
  // The set stays in the page and goes on being filled, since a handle is returned and not a copy.
  // It notes the card at every change of the navigation state, so even a screen that was open for
  // a moment is found.
  const visited = await page.evaluateHandle(() => {
    const cards = new Set<unknown>();
    app.navigationRef.addListener('state', () => {
      const { params } = app.navigationRef.getCurrentRoute()!;
      cards.add((params as { cardId?: string } | undefined)?.cardId);
    });
    return cards;
  });
  // Covers foreign hosts, one of which merely begins with ours, a path with a part too many,
  // broken percent-encoding, an unknown path, a card numbered 0, a script and plain words.
  for (const link of [
    'https://elsewhere.example/card/5',
    `https://varnelle.example/card/5`,
    `${HOST}.elsewhere.example/card/5`,
    `${HOST}/card/5/drop`,
    `${HOST}/u/%E0%A4%A`,
    `${HOST}/nowhere?k=secret`,
    'varnelle://widget/card/0',
    'javascript:alert(1)',
    'no address at all',
  ]) {
    await sendLink(page, link);
  }
  // A good link comes last as a mark: once its card is shown, the set must hold '12' and nothing
  // else.
  await sendLink(page, `${HOST}/card/12`);
  await expectHeading(page, '"cardId":"12"');
  expect(await visited.evaluate((cards) => [...cards])).toEqual(['12']);
});

test('who comes back to an app that the system had ended finds the same screen', async () => {
  const page = await openApp();
  await page.getByText('Card 7 of Sets').click();
  await expectHeading(page, '"cardId":"7"');
  await tab(page, 'Search').click();
  await page.getByText('Card 3 of Search').click();
  await expectHeading(page, '"cardId":"3"');
  // Closing the page ends the app, but what it has stored stays in the context for the next page.
  await page.close();

  // With restored set, both tabs get their history back: card 3 above Search, and card 7 in Sets.
  const restored = await openApp({ launch: { restored: true } });
  await expectHeading(restored, '"cardId":"3"');
  await pressBack(restored);
  await expectHeading(restored, 'Search');
  await tab(restored, 'Sets').click();
  await expectHeading(restored, '"cardId":"7"');
  await restored.close();

  // The storage is the same, but without the flag the app begins at its first tab.
  const started = await openApp();
  await expectHeading(started, 'Sets');
});

test('who loses the cards in the middle of a message comes back to the tabs with them', async () => {
  const page = await openApp();
  await page.evaluate(() => app.navigate('Contact'));
  await expectHeading(page, 'Contact');
  await page.evaluate(() => app.loseCards());
  await expectHeading(page, 'Getting your cards');
  await page.evaluate(() => app.regainCards());
  // Once the cards are back, the app starts again at the tabs and doesn't return to Contact.
  await expectHeading(page, 'Sets');
});

test('what is new is told once, one thing a start, and leads to what it tells of', async () => {
  const page = await openApp({}, '?news');
  await page.getByRole('dialog', { name: 'Love it!' }).getByRole('button', { name: 'Try it now' }).click();
  // Both conditions have to hold for one element: the tab named Scan, and its being selected.
  await tab(page, 'Scan').and(page.locator('[aria-selected=true]')).waitFor();
  // The reload counts as the next start. It brings the second piece of news and not the first
  // again.
  await page.reload();
  await page.getByRole('dialog', { name: "It's OK" }).getByRole('button', { name: 'Not now' }).click();
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0);
});
