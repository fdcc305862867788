// The list that shows cards everywhere, over the real catalogue: found, narrowed, ordered, opened and come back to.
import type { Locator, Page } from 'playwright-core';
import { beforeAll, beforeEach, expect, inject, test } from 'vitest';
import { PHONE } from '../support/browser';
import { expectFocus, pressAt } from '../support/byKeyboard';
import { waitForRest } from '../support/motion';
import { phonesForThisFile } from '../support/phones';

type Bootstrap = typeof import('@app/lib/catalog/bootstrap');
type KeyValue = typeof import('@platform/keyValue');

const address = inject('address');

const phones = phonesForThisFile();
let page: Page;
// The catalogue is loaded once and all tests share this page. Whatever a test changes about the
// page itself, such as its size or text scale, has to be undone for the next one.
beforeAll(async () => {
  page = await phones.open();
  await page.goto(`${address}/e2e/page/`);
  await page.evaluate(async () => {
    await (await platform<KeyValue>('keyValue')).loadKeyValues();
    await (await catalog<Bootstrap>('bootstrap')).bootstrapCategory(3);
  });
});
// Loading the app anew clears what it held in memory, but not what it has stored. Tests that
// depend on a view therefore choose it themselves.
beforeEach(async () => {
  await page.goto(`${address}/e2e/app/`);
  await page.waitForSelector('#splash', { state: 'detached' });
});

const list = () => page.getByTestId('cards-flat-list');
const bar = () => page.getByTestId('cards-flat-list-bar');
const button = (name: string | RegExp) => list().getByRole('button', { name });
const card = (name: string | RegExp): Locator => button(name).first();
/**
 * The test id is on the wrapper. What scrolls is its first child.
 */
const scrolled = () => list().evaluate((element) => element.firstElementChild!.scrollTop);

/** Whether the list stands still. A scroll that is still running would go on in the next view. */
const isAtRest = () =>
  list().evaluate(async ({ firstElementChild: scroller }) => {
    const before = scroller!.scrollTop;
    // `requestAnimationFrame` serves as the promise's executor: it receives `resolve` and calls it
    // in the next frame.
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
    return scroller!.scrollTop === before;
  });

async function open(params: object) {
  await page.evaluate((params) => void app.navigate('SearchAttributes', params), params);
  // The pattern wants a count that doesn't begin with 0, so an empty list keeps `open` waiting. A
  // test that expects no cards must navigate by itself.
  await bar()
    .getByText(/^Items: [1-9]/)
    .waitFor();
}

async function view(name: string) {
  await button(/^View/).tap();
  // Has to be exact, since "Grid" is also a part of "Grid with Details".
  await page.getByRole('menuitemradio', { name, exact: true }).tap();
}

test('thousands of cards keep their toolbar in sight and their place while one of them is open', async () => {
  await open({ searchQuery: 'Rarity: Common' });
  // "List" must stay last, as the check after going back relies on the offset that this mode
  // leaves.
  for (const mode of ['Grid', 'Grid with Details', 'List']) {
    await view(mode);
    // A new view starts from the top. Waiting for that keeps the wheel's 5000 from being added to
    // an old offset.
    await expect.poll(scrolled).toBe(0);
    // The wheel scrolls what is under the pointer, so this goes to the middle of the list first.
    await page.mouse.move(200, 500);
    await page.mouse.wheel(0, 5000);
    // Tiles without a price change are lower than estimated, so the list corrects its offset by a little.
    await expect.poll(scrolled).toBeCloseTo(5000, mode === 'Grid with Details' ? -2.5 : 2);
    await expect.poll(isAtRest).toBe(true);
    const top = await list().evaluate((element) => element.getBoundingClientRect().top);
    // After scrolling, the toolbar still begins where the list does, to within half a pixel.
    expect((await bar().boundingBox())!.y).toBeCloseTo(top, 0);
  }
  await page.touchscreen.tap(120, 450);
  // Screens underneath can keep their headings in the document, so only visible ones count.
  await page.locator('h1:visible', { hasText: 'Opened' }).waitFor();
  await page.evaluate(() => void device.send('back', undefined));
  await bar().waitFor();
  // Read once, without polling: the list must already be at its old place when its toolbar is
  // back.
  expect(await scrolled()).toBe(5000);
});

test('cards follow a finger exactly, also where rows turn out higher than was thought', async () => {
  await open({ searchQuery: 'Rarity: Common' });
  await view('List');
  // Makes the rows higher than the list can know beforehand, so it has to correct its estimates as
  // they come into view.
  await page.addStyleTag({ content: '[data-testid=rows] > * > :last-child { min-height: 130px }' });
  // The whole measurement runs inside the page, so that no frames pass unseen between a step and
  // its reading.
  const slips = await list().evaluate(async (element) => {
    const scroller = element.firstElementChild!;
    const frame = () => new Promise(requestAnimationFrame);
    const move = async (way: number) => {
      scroller.scrollTop += way;
      // Two frames leave the list time to render the new rows and then to correct its offset.
      await frame();
      await frame();
    };
    // Jumps over rows that have never been measured. The thirty steps back up then cover 3000
    // pixels of them.
    await move(50_000);
    const slips: number[] = [];
    for (let step = 0; step < 30; step++) {
      const card = document.elementFromPoint(150, 400)!;
      const { top } = card.getBoundingClientRect();
      await move(-100);
      // Scrolling up by 100 should lower the card by exactly 100. From 380 to 480 gives a slip of
      // 0; to 492, since a row above grew unnoticed, gives 12.
      slips.push(Math.abs(card.getBoundingClientRect().top - top - 100));
    }
    return slips;
  });
  expect(Math.max(...slips)).toBeLessThan(1);
});

test('with text twice as large, names are whole and prices stand clear of them', async () => {
  const glass = await page.context().newCDPSession(page);
  await glass.send('Emulation.setEmulatedOSTextScale', { scale: 2 });
  await open({ searchQuery: 'Rarity: Common' });
  await view('List');
  const row = list().getByTestId('rows').locator(':scope > *').first();
  await row.getByText(/^\$\d/).waitFor();
  // Takes only the innermost spans, those without child elements, so that each text is measured
  // once.
  const texts = await row.locator('[aria-hidden] span:not(:has(*))').evaluateAll((spans) =>
    spans
      .filter((span) => span.textContent)
      .map((span) => {
        const { top, bottom } = span.getBoundingClientRect();
        // One pixel of tolerance, since these sizes are rounded to whole pixels.
        const isCut = span.scrollWidth > span.clientWidth + 1 || span.scrollHeight > span.clientHeight + 1;
        return {
          text: span.textContent,
          top,
          bottom,
          isCut,
          size: parseFloat(getComputedStyle(span).fontSize),
        };
      }),
  );
  // Set back before the expectations, so that one that fails doesn't leave the shared page with
  // large text.
  await glass.send('Emulation.setEmulatedOSTextScale', { scale: 1 });
  expect(texts[0]).toMatchObject({ isCut: false, size: 30 });
  const price = texts.find(({ text }) => text.startsWith('$'));
  // The price begins below the name, give or take a pixel.
  expect(price!.top).toBeGreaterThanOrEqual(texts[0]!.bottom - 1);
});

test('a list that rests has a screenful of rows ready for a flick either way', async () => {
  await open({ searchQuery: 'Rarity: Common' });
  await view('List');
  await list().evaluate(({ firstElementChild: scroller }) => void (scroller!.scrollTop = 20_000));
  // The smaller of two distances: how far the rendered rows reach above the window and how far
  // below it. With a window of 844, a first row at -900 and a last one ending at 1800 give 900 and
  // 956, so 900.
  const shorterReserve = (rows: Element) =>
    Math.min(
      -rows.firstElementChild!.getBoundingClientRect().top,
      rows.lastElementChild!.getBoundingClientRect().bottom - innerHeight,
    );
  await expect.poll(() => list().getByTestId('rows').evaluate(shorterReserve)).toBeGreaterThan(800);
});

test('a phone that is turned goes on showing the same cards', async () => {
  await open({ searchQuery: 'Rarity: Common' });
  await view('Grid');
  await list().evaluate(({ firstElementChild: scroller }) => void (scroller!.scrollTop = 20_000));
  // Waits until the rows near the new offset are rendered. Otherwise the name taken next could be
  // that of a card from the top.
  await expect
    .poll(() =>
      list()
        .getByTestId('rows')
        .evaluate((rows) => (rows.firstElementChild as HTMLElement).offsetTop),
    )
    .toBeGreaterThan(10_000);
  // Remembers the first card whose top is more than 60 pixels down the window, to look for it
  // after the turn.
  const name = await list()
    .getByTestId('rows')
    .getByRole('button')
    .evaluateAll((cards) => cards.find((card) => card.getBoundingClientRect().top > 60)!.ariaLabel!);
  try {
    await page.setViewportSize({ width: 844, height: 390 });
    // A wider screen fits more cards into a row, so the same cards lie at a smaller offset. This
    // also shows that the new layout has arrived.
    await expect.poll(scrolled).toBeLessThan(15_000);
    // A card that isn't rendered has no box. `y` is then undefined, both comparisons are false,
    // and polling goes on.
    await expect
      .poll(async () => (await list().getByRole('button', { name, exact: true }).first().boundingBox())?.y)
      .toSatisfy((y) => y > 0 && y < 390);
  } finally {
    // Also after a failure, as the following tests use this page upright.
    await page.setViewportSize(PHONE.viewport!);
  }
});

test('where a flick comes to rest, every card gets its picture', async () => {
  await open({ searchQuery: 'Rarity: Hyper Rare' });
  await view('Grid');
  // Imitates a flick: 20 frames of 200 pixels each, 4000 in all, too quick for every picture on
  // the way.
  await list().evaluate(async ({ firstElementChild: scroller }) => {
    for (let step = 0; step < 20; step++) {
      scroller!.scrollTop += 200;
      await new Promise(requestAnimationFrame);
    }
  });
  const waiting = list().locator('[style*="--skeleton"]:visible');
  await expect.poll(() => waiting.count()).toBe(0);
  // No placeholders could also mean no cards, so a good number of loaded pictures is required as
  // well.
  expect(await list().getByTestId('rows').locator('img[data-loaded]').count()).toBeGreaterThan(12);
});

test('a search narrows while it is typed and is gone with its field', async () => {
  await open({ searchQuery: 'Rarity: Common' });
  const all = await bar()
    .getByText(/^Items/)
    .textContent();
  await button('Open search').tap();
  const field = list().getByRole('textbox');
  // Typed key by key, so that the search has to keep up with each letter. `fill` below replaces
  // the text at once.
  await field.pressSequentially('weedle');
  await card(/^Weedle/).waitFor();
  await field.fill('no such card');
  await list().getByText('No items match your search or filters').waitFor();
  // The search alone emptied this list, so there are no filters to offer for clearing. Checked
  // after the message is there, as `count` doesn't wait.
  expect(await button('Clear filters').count()).toBe(0);
  // After closing by a key, the focus is on the button that opened the search, and a link skips the cards.
  await button('Close search').press('Enter');
  await expectFocus(page, /^Open search/);
  await pressAt(page, /^Skip the list/);
  await expectFocus(page, /^Sets/);
  await expect
    .poll(() =>
      bar()
        .getByText(/^Items/)
        .textContent(),
    )
    .toBe(all);
});

test('an order that is chosen holds for the next list, too', async () => {
  await open({ searchQuery: 'Rarity: Promo' });
  await button('Sort Cards').tap();
  await page.getByRole('radio', { name: 'Value: High' }).tap();
  // The next list is opened only when the sheet is gone.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await open({ searchQuery: 'Rarity: Hyper Rare' });
  await button('Sort Cards').last().tap();
  expect(await page.getByRole('radio', { name: 'Value: High' }).getAttribute('aria-checked')).toBe('true');
});

test('with text twice as large, what a list is ordered by stands whole above its choices', async () => {
  const glass = await page.context().newCDPSession(page);
  await glass.send('Emulation.setEmulatedOSTextScale', { scale: 2 });
  await open({ searchQuery: 'Rarity: Promo' });
  await button('Sort Cards').tap();
  await page.getByRole('radio', { name: 'Release Date: New' }).waitFor();
  // The two boxes are read one after the other, so a sheet still moving would shift one against
  // the other.
  await waitForRest(page);
  const name = await page.getByText('Release Date', { exact: true }).boundingBox();
  const choice = await page.getByRole('radio', { name: 'Release Date: New' }).boundingBox();
  await glass.send('Emulation.setEmulatedOSTextScale', { scale: 1 });
  expect(name!.height).toBeLessThan(60);
  expect(choice!.y).toBeGreaterThanOrEqual(name!.y + name!.height);
});

test('a list that began with a filter shows the rest once that is cleared', async () => {
  await open({ searchQuery: 'Artist: Haruka Minetani', rarityFilter: 'C' });
  const few = await bar()
    .getByText(/^Items/)
    .textContent();
  // On this button a right click clears the filters, without opening them.
  await button('Filters, 1 active').click({ button: 'right' });
  await button('Filters').waitFor();
  await expect
    .poll(() =>
      bar()
        .getByText(/^Items/)
        .textContent(),
    )
    .not.toBe(few);
});

test('what the catalogue lacks is said, with the way to other regions', async () => {
  // Doesn't use `open`, which would wait for a count above zero.
  await page.evaluate(() => void app.navigate('SearchAttributes', { searchQuery: 'Artist: Nobody' }));
  await page.getByText('No English cards found.').waitFor();
});
