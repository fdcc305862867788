// Checks that everything on a screen can be read and pressed on small phones, with large text and in landscape.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';

/** The share of a text that has to be visible. With less, different names could look the same. */
const LEAST_SHOWN = 0.75;

const USUAL_TEXT = 16;

interface Phone {
  width: number;
  height: number;
  textScale?: number;
}

const PHONES: readonly Phone[] = [
  { width: 320, height: 568 },
  { width: 390, height: 844, textScale: 2 },
  { width: 844, height: 390 },
];

/** Gives the page the size of each phone in turn, and then its own again. The check gets the phone's description. */
export async function onEach(
  page: Page,
  phones: readonly Phone[],
  check: (phone: string) => Promise<void>,
): Promise<void> {
  const usual = page.viewportSize()!;
  const browser = await page.context().newCDPSession(page);
  const setText = (scale: number) =>
    browser.send('Page.setFontSizes', { fontSizes: { standard: Math.round(USUAL_TEXT * scale) } });
  for (const { textScale = 1, ...size } of phones) {
    await page.setViewportSize(size);
    await setText(textScale);
    await check(`${size.width} × ${size.height}, text × ${textScale}`);
  }
  await setText(1);
  await page.setViewportSize(usual);
  await browser.detach();
}

/** Checks the current screen on each of the phones. */
export const expectFits = (page: Page, phones = PHONES): Promise<void> =>
  onEach(page, phones, (phone) =>
    // Polled, since lists and texts need a moment to adapt to the new size.
    expect.poll(() => page.evaluate(findFaults, LEAST_SHOWN), { message: phone }).toEqual([]),
  );

/** Runs in the page. Elements that are only there for screen readers are ignored. */
async function findFaults(leastShown: number): Promise<string[]> {
  const drawn = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  const isShown = (element: Element) => {
    const { width, height } = element.getBoundingClientRect();
    const isDrawn =
      element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
      getComputedStyle(element).clipPath !== 'inset(50%)';
    return isDrawn && Math.min(width, height) > 4 && !element.closest('[inert], [aria-hidden=true]');
  };
  const nameOf = (element: Element) =>
    (element.ariaLabel || element.textContent || element.className).slice(0, 60);

  /**
   * The element that covers the button, if any. A row may be a button under other controls, and is pressed beside them.
   */
  function coverOf(button: Element): Element | null {
    const { left, right, top, width, height } = button.getBoundingClientRect();
    // What is as large as the window lies behind a sheet, and is pressed beside it.
    if (width >= innerWidth && height >= innerHeight) return null;
    const places = width < 120 ? [left + width / 2] : [left + width / 2, left + 24, right - 24];
    const hits = places.map((x) => document.elementFromPoint(x, top + height / 2));
    return hits.some((hit) => button.contains(hit)) ? null : (hits[0] ?? document.documentElement);
  }

  const faults: string[] = [];
  const front = document.querySelector('dialog:modal') ?? document.body;
  for (const button of front.querySelectorAll('button, [role=button], [role=tab], input, a[href]')) {
    const takesPresses = !button.matches(':disabled') && getComputedStyle(button).pointerEvents !== 'none';
    if (!takesPresses || !isShown(button) || !coverOf(button)) continue;
    button.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
    await drawn();
    const cover = coverOf(button);
    // Ignores rows that a virtualised list has removed in the meantime.
    if (cover && button.isConnected) faults.push(`${nameOf(button)} lies under ${nameOf(cover)}`);
  }

  const words = document.createRange();
  /** Whether the text is drawn beyond the edge of the button that it names. */
  function isOutside(box: Element): boolean {
    const button = box.closest('button, [role=button]');
    if (!button) return false;
    words.selectNodeContents(box);
    const drawn = (getComputedStyle(box).overflowX === 'visible' ? words : box).getBoundingClientRect();
    const { left, right } = button.getBoundingClientRect();
    return drawn.left < left - 1 || drawn.right > right + 1;
  }

  const texts = document.createTreeWalker(front, NodeFilter.SHOW_TEXT);
  const seen = new Set<Element>();
  while (texts.nextNode()) {
    const text = texts.currentNode.textContent!.trim();
    let box = texts.currentNode.parentElement!;
    while (getComputedStyle(box).display === 'inline') box = box.parentElement!;
    if (text.length < 2 || seen.has(box) || !isShown(box)) continue;
    seen.add(box);
    if (isOutside(box)) faults.push(`“${text}” leaves its button`);
    const { overflowX, overflowY } = getComputedStyle(box);
    const share = Math.min(
      overflowX === 'visible' ? 1 : box.clientWidth / box.scrollWidth,
      overflowY === 'visible' ? 1 : box.clientHeight / box.scrollHeight,
    );
    // Without its last digit a number reads as another one. Whole texts may be a fraction of a pixel too long.
    const isCutNumber =
      /(?<![\p{L}\d])\d/u.test(text) && overflowX !== 'visible' && box.scrollWidth > box.clientWidth + 1;
    if (share < leastShown || isCutNumber) faults.push(`${Math.round(100 * share)} % of “${text}”`);
  }
  return faults;
}

/** Checks that none of these texts is cut off, not even by a part of a letter. */
export async function expectWhole(page: Page, words: ReadonlySet<string>, phone?: string): Promise<void> {
  const cut = async () => (await page.evaluate(findCutTexts)).filter((text) => words.has(text));
  // Polled, since the font of the language may still be loading.
  await expect.poll(cut, { message: phone }).toEqual([]);
}

/** Runs in the page. Elements that are only there for screen readers are ignored. */
async function findCutTexts(): Promise<string[]> {
  await document.fonts.ready;
  const words = document.createRange();
  const isCut = (box: Element) => {
    const { overflowX, overflowY, fontSize } = getComputedStyle(box);
    if (box.clientWidth <= 4) return false;
    words.selectNodeContents(box);
    const missing = words.getBoundingClientRect().width - box.getBoundingClientRect().width;
    const missingBelow = box.scrollHeight - box.clientHeight;
    return (
      (overflowX !== 'visible' && missing > 0.02) ||
      (overflowY !== 'visible' && missingBelow > parseFloat(fontSize) / 2)
    );
  };
  return [...document.querySelectorAll('body :not(:has(*))')]
    .filter((box) => box.textContent.trim() && box.checkVisibility() && !box.closest('[inert]') && isCut(box))
    .map((box) => box.textContent.trim());
}
