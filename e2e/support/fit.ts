// What people with small phones, large text or a phone on its side can't read or reach.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';

/** The least part of a name that has to be visible, since a shorter one may belong to several things. */
const LEAST_SHOWN = 0.75;

const USUAL_TEXT = 16;

const PHONES = [
  { width: 320, height: 568 },
  { width: 390, height: 844, textScale: 2 },
  { width: 844, height: 390 },
];

/** Holds the screen that the page shows against all of these phones, and gives the page its size back. */
export async function expectFits(page: Page): Promise<void> {
  const usual = page.viewportSize()!;
  const browser = await page.context().newCDPSession(page);
  const setText = (scale: number) =>
    browser.send('Page.setFontSizes', { fontSizes: { standard: USUAL_TEXT * scale } });
  for (const { textScale = 1, ...size } of PHONES) {
    await page.setViewportSize(size);
    await setText(textScale);
    const phone = `${size.width} × ${size.height}, text × ${textScale}`;
    // Lists measure their rows anew, and texts their lines.
    await expect.poll(() => page.evaluate(findFaults, LEAST_SHOWN), { message: phone }).toEqual([]);
  }
  await setText(1);
  await page.setViewportSize(usual);
  await browser.detach();
}

/** Runs in the page. What is only meant to be heard doesn't count. */
async function findFaults(leastShown: number): Promise<string[]> {
  const drawn = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  const isShown = (element: Element) => {
    const { width, height } = element.getBoundingClientRect();
    const isDrawn = element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
    return isDrawn && Math.min(width, height) > 4 && !element.closest('[inert], [aria-hidden=true]');
  };
  const nameOf = (element: Element) =>
    (element.ariaLabel || element.textContent || element.className).slice(0, 60);

  /** The element that covers the button, if any. A whole row may be a button under others, and is then pressed beside them. */
  function coverOf(button: Element): Element | null {
    const { left, right, top, width, height } = button.getBoundingClientRect();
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
    // Rows that leave a long list on the way are gone for good.
    if (cover && button.isConnected) faults.push(`${nameOf(button)} lies under ${nameOf(cover)}`);
  }

  const texts = document.createTreeWalker(front, NodeFilter.SHOW_TEXT);
  const seen = new Set<Element>();
  while (texts.nextNode()) {
    const text = texts.currentNode.textContent!.trim();
    let box = texts.currentNode.parentElement!;
    while (getComputedStyle(box).display === 'inline') box = box.parentElement!;
    if (text.length < 2 || seen.has(box) || !isShown(box)) continue;
    seen.add(box);
    const { overflowX, overflowY } = getComputedStyle(box);
    const share = Math.min(
      overflowX === 'visible' ? 1 : box.clientWidth / box.scrollWidth,
      overflowY === 'visible' ? 1 : box.clientHeight / box.scrollHeight,
    );
    if (share < leastShown) faults.push(`${Math.round(100 * share)} % of “${text}”`);
  }
  return faults;
}

/** Of these texts, the app's own in the language that it speaks, not even the end of a letter may be cut. */
export async function expectWhole(page: Page, words: ReadonlySet<string>): Promise<void> {
  const cut = async () => (await page.evaluate(findCutTexts)).filter((text) => words.has(text));
  // Texts of another language are measured anew, and its font may still be on its way.
  await expect.poll(cut).toEqual([]);
}

/** Runs in the page. What is only meant to be heard doesn't count. */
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
