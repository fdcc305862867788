// The pieces that every screen is made of, as people use them: by touch, by keys and by what readers are told.
import type { Page } from 'playwright-core';
import { describe, expect, inject, test } from 'vitest';
import { drag } from '../support/finger';
import { waitForRest } from '../support/motion';
import { phonesForThisFile } from '../support/phones';

const phones = phonesForThisFile();

async function openGallery(query = ''): Promise<Page> {
  const page = await phones.open();
  await page.goto(`${inject('address')}/e2e/page/gallery.html${query}`);
  return page;
}

/**
 * Exact, as the gallery has names that begin alike: 'Ask' and 'Ask twice', 'Sheet' and 'Sheet with
 * places'.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * The page's log of what its pieces reported. Entries are joined by commas and stay, so a test
 * compares the whole history, such as 'sheet at 0, sheet at -1', and an event too many shows up as
 * well.
 */
const happened = (page: Page) => page.getByTestId('happened').textContent();
const goBack = (page: Page) => page.evaluate(() => device.send('back', undefined));
/**
 * For a button this is its label, for a dialog all the text inside it, which is why a focused
 * question is compared with `toContain`.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent);

/** The middle of a button, for taps while something covers it. A locator's own `tap` would wait until nothing does. */
async function placeOf(page: Page, name: string) {
  const { x, y, width, height } = (await button(page, name).boundingBox())!;
  return [x + width / 2, y + height / 2] as const;
}

/** Stops all animations where they are, so that whatever is leaving stays. Returns the way to go on. */
async function freezeMotion(page: Page) {
  const session = await page.context().newCDPSession(page);
  // A rate of 0 also holds animations that start later, so a piece that waits for its animation to
  // end before it goes stays in the page.
  await session.send('Animation.setPlaybackRate', { playbackRate: 0 });
  return () => session.send('Animation.setPlaybackRate', { playbackRate: 1 });
}

describe('a question', () => {
  test.each<[string, (page: Page) => Promise<unknown>]>([
    ['its button', (page) => page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).tap()],
    ['a tap beside it', (page) => page.touchscreen.tap(20, 20)],
    ['the back button', goBack],
    ['Escape', (page) => page.keyboard.press('Escape')],
  ])('is cancelled by %s; the page then answers at once and has the focus', async (_, cancel) => {
    const page = await openGallery();
    await button(page, 'Ask').tap();
    const dialog = page.getByRole('alertdialog', { name: 'Remove this card?' });
    await dialog.waitFor();
    expect(await focused(page)).toContain('Remove this card?');
    await cancel(page);
    // Read once, without polling: the answer and the focus have to be there as soon as the
    // cancelling is done.
    expect(await happened(page)).toBe('first cancelled');
    expect(await focused(page)).toBe('Ask');
    // By coordinates, as the question may still be leaving above the button. The tap has to get
    // through at once.
    await page.touchscreen.tap(...(await placeOf(page, 'Tell')));
    await page.getByRole('alertdialog', { name: 'It leaves your list' }).waitFor();
  });

  test('ends once, however often its button is pressed', async () => {
    const page = await openGallery();
    await button(page, 'Ask').tap();
    // Both clicks happen in one call inside the page, so no later task can disable or remove the
    // button between them.
    await button(page, 'Remove').evaluate((remove: HTMLElement) => {
      remove.click();
      remove.click();
    });
    expect(await happened(page)).toBe('first confirmed');
  });

  test('gives way to a newer one, also to one that its own end brings up', async () => {
    const page = await openGallery();
    await button(page, 'Ask twice').tap();
    await button(page, 'Remove').tap();
    // Two questions end as cancelled when newer ones replace them, and the press on Remove answers
    // the third. After that no replaced dialog may be left open.
    expect(await happened(page)).toBe('first cancelled, second cancelled, third confirmed');
    expect(await page.locator('dialog[open]').count()).toBe(0);
  });

  test('lays its buttons one above the other where their words are long', async () => {
    const page = await openGallery('?texts=long');
    await button(page, 'Three ways').tap();
    await page.getByRole('alertdialog').waitFor();
    await waitForRest(page);
    const boxes = await Promise.all(
      ['Unwiderruflich entfernen', 'Beide Exemplare behalten', 'Vorgang abbrechen'].map((name) =>
        page.getByRole('alertdialog').getByRole('button', { name }).boundingBox(),
      ),
    );
    const tops = boxes.map((box) => box!.y);
    // Tops in ascending order alone would also fit three buttons side by side, whose tops are
    // equal. The single left edge checked next rules that out.
    expect(tops).toEqual(tops.toSorted((a, b) => a - b));
    expect(new Set(boxes.map((box) => box!.x)).size).toBe(1);
    await page.keyboard.press('Tab');
    expect(await focused(page)).toBe('Unwiderruflich entfernen');
  });

  test('keeps the focus on a button that is busy, and takes no second press', async () => {
    const page = await openGallery();
    await button(page, 'Busy').tap();
    await button(page, 'Remove').press('Enter');
    // One selector for both conditions: the button is busy and still has the focus. So the second
    // Enter reaches that same button, and a single 'removing' in the log shows that it was
    // ignored.
    await page.locator('[aria-busy=true]:focus').waitFor();
    await page.keyboard.press('Enter');
    expect(await happened(page)).toBe('removing');
  });
});

describe('a sheet', () => {
  test('follows the finger, and closes when it is thrown down', async () => {
    const page = await openGallery();
    await button(page, 'Sheet').tap();
    await expect.poll(() => happened(page)).toBe('sheet at 0');
    const { y, height } = (await page.getByTestId('sheet').boundingBox())!;
    expect(Math.round(y + height)).toBe(844);
    // A drag of 20 pixels lets the sheet return to where it was, one of 200 closes it. The log
    // gets no entry for the first.
    await drag(page, [195, y + 60], [195, y + 80]);
    await expect.poll(async () => (await page.getByTestId('sheet').boundingBox())!.y).toBe(y);
    await drag(page, [195, y + 60], [195, y + 260]);
    await expect.poll(() => happened(page)).toBe('sheet at 0, sheet at -1');
    await expect.poll(() => page.getByTestId('sheet').count()).toBe(0);
  });

  test('lets taps through while it leaves', async () => {
    const page = await openGallery();
    await button(page, 'Sheet').tap();
    await expect.poll(() => happened(page)).toBe('sheet at 0');
    // Frozen before the closing tap, so that the sheet is sure to be still there when Ask is
    // tapped. At full speed it could be gone already, and the test would prove nothing.
    const goOn = await freezeMotion(page);
    await page.touchscreen.tap(20, 20);
    await page.touchscreen.tap(...(await placeOf(page, 'Ask')));
    expect(await page.getByTestId('sheet').count()).toBe(1);
    await goOn();
    await page.getByRole('alertdialog').waitFor();
    await expect.poll(() => page.getByTestId('sheet').count()).toBe(0);
  });

  test('tells its owner that it closed, however early that was', async () => {
    const page = await openGallery();
    await page.evaluate(async () => {
      const open = [...document.querySelectorAll('button')].find(
        ({ textContent }) => textContent === 'Sheet',
      )!;
      open.click();
      // One frame after the click the sheet has hardly begun to open. Doing all this inside the
      // page avoids the delay between separate calls, and the log then has -1 without a 0 before
      // it.
      await new Promise(requestAnimationFrame);
      device.send('back', undefined);
    });
    await expect.poll(() => happened(page)).toBe('sheet at -1');
  });

  test('goes up and down between its places, and scrolls only at the highest', async () => {
    const page = await openGallery();
    await button(page, 'Sheet with places').tap();
    await expect.poll(() => happened(page)).toBe('places at 0');
    const scrolled = () =>
      page.getByTestId('places').evaluate((sheet) => sheet.querySelector('[data-sheet-scroller]')!.scrollTop);
    // The same drag comes twice: the first lifts the sheet from place 0 to 1 and leaves its
    // content at the top, the second finds it at the highest place and scrolls.
    await drag(page, [195, 600], [195, 300]);
    await expect.poll(() => happened(page)).toBe('places at 0, places at 1');
    expect(await scrolled()).toBe(0);
    await drag(page, [195, 600], [195, 300]);
    await expect.poll(scrolled).toBeGreaterThan(100);
    await goBack(page);
    await expect.poll(() => happened(page)).toBe('places at 0, places at 1, places at 0');
    await goBack(page);
    await expect.poll(() => happened(page)).toMatch(/places at -1$/);
  });

  test('keeps its fields above the keyboard', async () => {
    const page = await openGallery();
    await button(page, 'Sheet').tap();
    const field = page.getByRole('dialog').getByLabel('Moonlit Fox');
    await field.tap();
    await page.evaluate(() => device.change({ keyboardHeight: 300 }));
    await expect
      .poll(async () => {
        const { y, height } = (await field.boundingBox())!;
        // The screen ends at 844 and the keyboard takes 300, so the field's lower edge may be at
        // 544 at most. `y > 0` rules out a field pushed off the top.
        return y > 0 && y + height <= 544;
      })
      .toBe(true);
  });

  test('is there at once for people who want less movement', async () => {
    const page = await openGallery();
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await button(page, 'Sheet').tap();
    await page.getByTestId('sheet').waitFor();
    const moving = await page.evaluate(() =>
      document.getAnimations().map((animation) => animation.playState),
    );
    const { y, height } = (await page.getByTestId('sheet').boundingBox())!;
    expect(Math.round(y + height)).toBe(844);
    expect(moving).not.toContain('pending');
  });
});

test('a menu opens at what is chosen, is walked through by keys, and gives the focus back', async () => {
  const page = await openGallery();
  const anchor = button(page, 'Choose a list');
  await anchor.focus();
  await page.keyboard.press('Enter');
  const chosen = page.getByRole('menuitemradio', { checked: true });
  expect(await focused(page)).toBe(await chosen.textContent());
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  expect(await anchor.textContent()).toBe('Holo favourites 5');
  expect(await anchor.getAttribute('aria-expanded')).toBe('false');
  expect(await focused(page)).toBe('Holo favourites 5');

  // Tab leaves the menu and moves to the control after the one that opened it.
  const next = await anchor.evaluate((control) => {
    // In the order of the document, without disabled buttons. A `tabIndex` of 0 or more marks what
    // Tab can reach, so the first such control after the anchor is where the focus should land.
    const controls = [...document.querySelectorAll('button:enabled, input')] as HTMLElement[];
    return controls.slice(controls.indexOf(control as HTMLElement) + 1).find(({ tabIndex }) => tabIndex >= 0)
      ?.textContent;
  });
  await page.keyboard.press('Enter');
  await page.keyboard.press('Tab');
  expect(await anchor.getAttribute('aria-expanded')).toBe('false');
  expect(await focused(page)).toBe(next);
});

test('segments are chosen by arrow keys in the direction of reading', async () => {
  // Starts at the first of the tabs and returns the index of the selected one, so 1 means a step
  // forward. In mirrored texts the left arrow makes that step.
  const chosen = async (query: string, key: string) => {
    const page = await openGallery(query);
    await page.getByRole('tab').first().focus();
    await page.keyboard.press(key);
    return page.getByRole('tab').evaluateAll((tabs) => tabs.findIndex((tab) => tab.ariaSelected === 'true'));
  };
  expect(await chosen('', 'ArrowRight')).toBe(1);
  expect(await chosen('?texts=mirrored', 'ArrowLeft')).toBe(1);
});

test('a picture is never seen in the place of another that still loads, nor before it fades in', async () => {
  const page = await openGallery();
  const picture = page.getByRole('img', { name: 'Card', exact: true });
  // An image has a natural width of 0 until its picture is available, so this tells loading from
  // loaded.
  const loaded = () => picture.evaluate((image: HTMLImageElement) => image.naturalWidth);
  const opacity = () => picture.evaluate((image) => getComputedStyle(image).opacity);
  await expect.poll(loaded).toBeGreaterThan(0);
  let deliver = () => {};
  // The function given to a Promise runs at once, so `deliver` is the real one by the time it is
  // called. Until then the request for this picture hangs.
  const held = new Promise<void>((resolve) => (deliver = resolve));
  await page.route('**/30105244.webp', async (route) => {
    await held;
    await route.continue();
  });
  await button(page, 'Next card').tap();
  await button(page, 'Next card').tap();
  expect(await loaded()).toBe(0);
  expect(await opacity()).toBe('0');
  deliver();
  await expect.poll(loaded).toBeGreaterThan(0);
  await expect.poll(opacity).toBe('1');
});

test('colours follow the scheme of the page, and of a part of it that is always dark', async () => {
  const fills = async (scheme: string) => {
    const page = await openGallery(`?scheme=${scheme}`);
    // The fifth button follows the page, the last stands in the part that stays dark: a light page
    // gives [light, dark], a dark one [dark, dark].
    return button(page, 'Add card').evaluateAll((buttons) =>
      [buttons[4]!, buttons.at(-1)!].map((filled) => getComputedStyle(filled).backgroundColor),
    );
  };
  const [light, dark] = ['rgb(0, 121, 107)', 'rgb(77, 182, 172)'];
  expect(await fills('light')).toEqual([light, dark]);
  expect(await fills('dark')).toEqual([dark, dark]);
});

test('a typed quantity keeps to its bounds, and an emptied field goes back to the least', async () => {
  const page = await openGallery();
  const field = page.getByTestId('quantity');
  await field.fill('12x');
  expect(await field.inputValue()).toBe('12');
  await field.press('ArrowUp');
  expect(await field.inputValue()).toBe('13');
  await field.fill('5000');
  expect(await field.inputValue()).toBe('999');
  // An empty field still reports the last value, 999, to readers. Leaving it is what sets the
  // least, 1.
  await field.fill('');
  expect(await field.getAttribute('aria-valuenow')).toBe('999');
  await field.blur();
  expect(await field.inputValue()).toBe('1');
});
