/*
 * Searches the style sheets under app for sibling selectors whose left side has no class, id or
 * attribute, and fails with the file and selector of each. Paths are relative, so it has to run
 * from the folder that holds app.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const STYLES = readdirSync('app', { recursive: true, encoding: 'utf8' }).filter((file) =>
  file.endsWith('.css'),
);

/** Selectors with a `+` or `~` whose left side could be any element. */
function looseSiblings(css: string): string[] {
  // Comments go first, as they may hold braces. What stands directly before an opening brace is
  // then a selector or an at-rule.
  const selectors = css.replaceAll(/\/\*.*?\*\//gs, '').match(/[^{};]+(?=\{)/g) ?? [];
  return selectors
    .map((selector) => selector.trim())
    .filter((selector) => {
      // Conditions in brackets belong to the element before them.
      const plain = selector
        .replaceAll(/(?<=\[)[^\]]+/g, '')
        .replaceAll(/\((?:[^()]|\([^()]*\))*\)/g, (inner) => inner.replaceAll(/[\s,>+~]/g, ''));
      // In 'a > * + *' the left side is '*', which is loose; '.f:is(g) + h' has a class and
      // passes.
      const left = [...plain.matchAll(/([^\s>+~,]+)\s*[+~]/g)];
      return !selector.startsWith('@') && left.some(([, element]) => !/[.#[]/.test(element!));
    });
}

test('no style of one screen has the rows of every other one styled anew as they come and go', () => {
  const css = 'a > * + *, .b { c: calc(1px + 2px) } d:nth-child(2n + 1) ~ e {} .f:is(g) + h, [i~="j"] + k {}';
  expect(looseSiblings(css)).toEqual(['a > * + *, .b', 'd:nth-child(2n + 1) ~ e']);
  const found = STYLES.flatMap((file) =>
    looseSiblings(readFileSync(join('app', file), 'utf8')).map((selector) => `${file}: ${selector}`),
  );
  expect(found).toEqual([]);
});
