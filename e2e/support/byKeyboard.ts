// Helpers for journeys by keyboard and screen reader: moving the focus, and reading what was announced.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';

declare global {
  var told: string[];
}

/** The most presses of Tab before a search for a control is given up. */
const FARTHEST = 80;

/** Records what screen readers would announce. Has to be called before the page opens. */
export async function listen(page: Page): Promise<void> {
  await page.addInitScript(() => {
    globalThis.told = [];
    new MutationObserver((changes) => {
      for (const { target, addedNodes } of changes) {
        const region = (target as Element).closest?.('[aria-live], [role=status], [role=alert]');
        const words = [...addedNodes].map(({ textContent }) => textContent).join(' ');
        if (region && words) told.push(words);
      }
    }).observe(document, { childList: true, subtree: true });
  });
}

/** Waits until exactly these texts have been announced since the last check. */
export async function expectHeard(page: Page, ...words: string[]): Promise<void> {
  await expect.poll(() => page.evaluate(() => told)).toEqual(words);
  await forgetHeard(page);
}

export const forgetHeard = (page: Page): Promise<void> => page.evaluate(() => void told.splice(0));

const focused = (page: Page): Promise<string> =>
  page.evaluate(() => {
    const element = document.activeElement as HTMLElement;
    if (element === document.body) return 'nothing';
    const title = document.getElementById(element.getAttribute('aria-labelledby') ?? '');
    const [label] = (element as HTMLInputElement).labels ?? [];
    return element.ariaLabel ?? (title ?? label ?? element).textContent;
  });

/** Waits until the element with this name has the focus. */
export const expectFocus = (page: Page, name: RegExp): Promise<void> =>
  expect.poll(() => focused(page)).toMatch(name);

/** Presses Tab until the element with this name has the focus, and then the key. */
export async function pressAt(page: Page, name: RegExp, key = 'Enter'): Promise<void> {
  const passed: string[] = [];
  for (let steps = 0; steps < FARTHEST; steps++) {
    const here = await focused(page);
    if (name.test(here)) return page.keyboard.press(key);
    passed.push(here);
    await page.keyboard.press('Tab');
  }
  throw new Error(`There was no ${name} among ${passed.join(', ')}`);
}
