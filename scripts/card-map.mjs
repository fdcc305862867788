// Generates the table of cards that had another id in the app's older generation:
// node scripts/card-map.mjs
import { writeFile } from 'node:fs/promises';
import { runnerImport } from 'vite';

const load = async (/** @type {string} */ path) =>
  (await runnerImport(path, { resolve: { tsconfigPaths: true } })).module;
const { setsOf } = /** @type {typeof import('../server/catalog/cards/catalogue.ts')} */ (
  await load('/server/catalog/cards/catalogue.ts')
);
const { printingFor, standardCode } = /** @type {typeof import('../formats/v3PrintingCodes.ts')} */ (
  await load('/formats/v3PrintingCodes.ts')
);

const ENGLISH = 3;
const OLDER_CODES = ['ho', 'fi', 'fs', 'sh', 'rh'];
const STAMPS = ['sta', 'stp', 'pcs'];

/** The older codes that mean another printing than the usual one. */
const printingsOf = (/** @type {string[]} */ printings) => {
  const standard = standardCode(printings);
  const others = OLDER_CODES.map((code) => [code, printingFor(printings, code)]);
  const named = others.filter(([, printing]) => printing !== standard);
  return named.length > 0 ? [Object.fromEntries(named)] : [];
};

const cards = setsOf(ENGLISH).flatMap((set) => {
  const items = set.items().filter(({ sealed, removed }) => !sealed && !removed);
  // The oldest sets were entered by hand, and their cards named by set and number.
  const isOldest = /^FL0\d$/.test(set.code ?? '');
  return items.flatMap(({ id, number, printings }) => [
    ...(isOldest
      ? [[`${set.code}-${number?.split('/')[0]}`, id, standardCode(printings), ...printingsOf(printings)]]
      : []),
    // In the older generation, a stamped copy was a card of its own.
    ...printings
      .filter((code) => printings.length > 1 && STAMPS.includes(code))
      .map((code) => [`${id}-stamp`, id, code]),
  ]);
});

const rows = cards.map((card) => JSON.stringify(card).replace(/[,:{]/g, '$& ').replace('}', ' }'));
await writeFile(
  new URL('../app/lib/v3Import/cardMap.json', import.meta.url),
  `{\n  "format": 2,\n  "cards": [\n    ${rows.join(',\n    ')}\n  ]\n}\n`,
);
