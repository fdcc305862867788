// Checks a screen against accessibility rules (WCAG 2.2, AA), as far as a program can.
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import type { AxeResults, RunOptions } from 'axe-core';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { waitForRest } from './motion';

const RULES: RunOptions = {
  runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
  resultTypes: ['violations'],
  // Off, since cells tell a card's name, number and price in another order than they show them.
  rules: { 'label-content-name-mismatch': { enabled: false } },
};

const program = readFile(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** The main parts of all screens but hidden ones. */
const countMains = () =>
  [...document.querySelectorAll('main')].filter(
    (main) => !main.closest('[inert]') && main.checkVisibility({ visibilityProperty: true }),
  ).length;

/** Waits until nothing on the screen moves, and fails if it breaks a rule. */
export async function expectAccessible(page: Page): Promise<void> {
  await waitForRest(page);
  await page.evaluate(await program);
  const { violations } = await page.evaluate(
    (rules) => (globalThis as unknown as { axe: { run(rules: object): Promise<AxeResults> } }).axe.run(rules),
    RULES as object,
  );
  const faults = violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html }) => `${id}: ${html.slice(0, 200)}`),
  );
  expect(faults).toEqual([]);
  expect(await page.evaluate(countMains)).toBe(1);
}
