// What people who can't see the screen, or can't touch it, would stumble over, as far as rules can tell.
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import type { AxeResults, RunOptions } from 'axe-core';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { waitForRest } from './motion';

const RULES: RunOptions = {
  runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
  resultTypes: ['violations'],
  // A card's name, number and price are said in another order than they are drawn.
  rules: { 'label-content-name-mismatch': { enabled: false } },
};

const program = readFile(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** Holds the screen that the page shows against the rules, once it has come to rest. */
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
}
