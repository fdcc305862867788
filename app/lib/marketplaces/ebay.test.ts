/*
 * Checks the text of eBay searches from the single helpers up to the finished address. Two
 * factories supply a card and its set, and each test overrides just the fields it is about. Many
 * expectations include a neighbouring space, bracket or comma, so they pin the order of the words
 * and the start of a list as well as the words themselves. A change to the term lists or to the
 * length limits can therefore break tests that seem to be about something else.
 */
import { expect, test, vi } from 'vitest';
import '@app/testing/browser';

// Puts the test store in place of the platform's, since the search module creates its stored
// choices as soon as it is imported.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

import type { CatalogItem, CatalogSet } from '@app/lib/catalog/queries';
import { ebaySearch, ebaySiteName, localEbaySite } from './ebay';
import { buildEbayKeywords, ebaySetName, getNumberForms, printingChangesEbay } from './ebayKeywords';

/**
 * The id is that of `base1` in the set rules, which brings in the lookalikes to leave out; tests
 * that don't want them pass id 1.
 */
const SET = {
  id: 604,
  name: 'Base Set',
  seriesName: 'Base',
  setType: 'expansion',
  releaseDate: '1999-01-09',
};
const item = (fields: Partial<CatalogItem> = {}) =>
  ({
    id: 7,
    name: 'Charizard',
    number: '4/102',
    categoryId: 3,
    productType: 1,
    variants: ['h'],
    ...fields,
  }) as CatalogItem;
const set = (fields: Partial<CatalogSet> = {}) => ({ ...SET, ...fields }) as CatalogSet;

test('a card is searched for by name, number and set, and without what only looks like it', () => {
  // The first excluded list is exactly 95 characters long with its minus sign and brackets, so
  // "oversized" has to open a second one.
  expect(buildEbayKeywords(item(), set())).toBe(
    'charizard (4,04,004) (4/102,04/102,004/102,"base set") -(lot,bulk,choose,pick,bundle,digital,code,online,"base set 2",celebrations,25th,classic,jumbo) -(oversized,jp,japanese,pack,custom,fake,proxy,orica,replica,ptcgo,ptcgl,korean,chinese)',
  );
  const graded = buildEbayKeywords(item(), set(), 'psa8')!;
  expect(graded).toContain(' ("psa 8",psa8) -("psa 8.5",candidate,');
});

// The rows cover a plain number, leading zeros, zero itself, a prefix, a prefix set off by a
// space, and a number that the pattern doesn't match.
test.each([
  ['4', ['4', '04', '004']],
  ['063', ['63', '063']],
  ['0', ['0', '00', '000']],
  ['SWSH001', ['swsh1', 'swsh01', 'swsh001']],
  ['SV 12', ['12', '012', 'sv12']],
  ['SM-P 001', ['sm-p001']],
])('the number "%s" is written %j', (number, forms) => expect(getNumberForms(number)).toEqual(forms));

test('a printing asks for its own words and leaves out those of the others', () => {
  const search = (printing?: string, variants = ['n', 'rh', 'pb']) =>
    buildEbayKeywords(item({ variants }), set({ id: 1 }), 'any', printing)!;
  // "n" has no terms of its own, so it is told apart only by leaving out the mark of "rh".
  expect(search('n', ['n', 'rh'])).toContain(' -(reverse,lot,');
  expect(search('rh', ['n', 'rh'])).toContain(' (reverse,rev) -(lot,');
  // "reverse" isn't left out although "rh" is among the variants, because this pattern lies on a
  // reverse holo.
  expect(search('pb')).toContain(' ("poke ball",pokeball,"poké ball",pokéball) -(lot,');
  expect(search('xx')).toBe(search());
  expect([printingChangesEbay(['n', 'xx'], 'n'), printingChangesEbay(['n', 'xx'], 'xx')]).toEqual([
    false,
    false,
  ]);
  expect([printingChangesEbay(['n', 'rh'], 'n'), printingChangesEbay(['n', 'rh'], 'rh')]).toEqual([
    true,
    true,
  ]);
});

test('names keep their sense: brackets, symbols, accents and words that others would be left out for', () => {
  // Without a number, and with a set that has no words of its own, the name stands at the very
  // start.
  const words = (name: string) => buildEbayKeywords(item({ name, number: null }), set({ id: 1, name: 'X' }))!;
  expect(words('Flabébé-GX (Full Art) “Pack”')).toMatch(/^flabebe gx/);
  expect(words('(Pikachu)')).toMatch(/^pikachu/);
  expect(words('Booster Pack')).not.toMatch(/-\(.*\bpack\b/);
  expect(buildEbayKeywords(item({ name: '' }), set())).toBeNull();
  expect(['SWSH12: Silver Tempest', 'XY - Evolutions', 'Base Set'].map(ebaySetName)).toEqual([
    'Silver Tempest',
    'Evolutions',
    'Base Set',
  ]);
});

test('the search goes to the site of the user’s country, with all that eBay wants to know', () => {
  const regions = ['gb', 'PT', 'NZ', 'JP', undefined].map(localEbaySite);
  expect(regions).toEqual(['GB', 'DE', 'AU', 'US', 'US']);
  expect([ebaySiteName('GB'), ebaySiteName('BE')]).toEqual(['ebay.co.uk', 'ebay.be']);
  // Takes the typographic apostrophe, the ampersand, the quotes and a kana with a combining mark
  // through the whole path, including the encoding.
  const card = item({ name: 'Farfetch’d & ピカチュウ "x"', number: null });
  const address = new URL(ebaySearch({ item: card, set: set({ id: 1 }), listing: 'sold', site: 'DE' })!);
  expect(address.origin + address.pathname).toBe('https://www.ebay.de/sch/i.html');
  expect(address.searchParams.get('_nkw')).toMatch(/^farfetch'd ピカチュウ x /u);
  expect(address.search).toContain('&_sacat=183454&LH_Sold=1&LH_Complete=1&rt=nc&_sop=13&mkcid=1&mkrid=707-');
  expect(ebaySearch({ item: item({ productType: 2 }), set: set(), listing: 'active' })).not.toContain(
    '_sacat',
  );
  expect(ebaySearch({ item: card, set: null, listing: 'active' })).toBeNull();
});
