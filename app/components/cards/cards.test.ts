import { describe, expect, test, vi } from 'vitest';
import '@app/testing/browser';
import { conditionHintParts, entryRowA11yLabel } from '@app/components/catalog/Condition/conditionLabels';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { Translate } from '@app/lib/i18n';
import type { CollectionRow } from '@app/lib/userData/records';
import { estimateChange } from './estimateChange';
import { gradedPriceLabel } from './gradeLabels';
import { copiesA11y, groupHoldings, holdingsHasSummary } from './holdings';
import { rowMeta } from './metaLine';
import { cellChange, changeText, isHeadline } from './priceChange';
import { displayNames, imagePlaceholderFill, toRowView } from './rowView';
import { watchedA11y } from './versionTexts';

// Vitest moves this call above the imports, so modules that load the store get this small object
// with US dollars as the currency. Its subscribe does nothing, so no change is ever announced.
vi.mock('@app/store/handle', () => ({
  store: { getState: () => ({ loginReducer: { currency: { code: 'USD' } } }), subscribe() {} },
}));

/**
 * One card whose prices are chosen for easy sums: printing n costs 10, rh 20, n in LP 8 and n as
 * PSA 10 100. Other conditions of n have no price, and rh has none by condition at all.
 */
const item = (fields: Partial<CatalogItem> = {}): CatalogItem => ({
  id: 1,
  categoryId: 3,
  productType: 1,
  name: 'Moonlit Fox',
  number: '12',
  rarity: null,
  variants: ['n', 'rh'],
  types: [],
  subtypes: [],
  dexIds: [],
  supertype: 'Pokémon',
  sealedType: null,
  setId: 1,
  setReleaseDate: null,
  headline: 10,
  nameLocal: null,
  printedTotal: null,
  artist: null,
  image: 'cards/1.webp',
  active: true,
  setName: 'Tidepool',
  setType: null,
  changes: { '7d': 25, '30d': -0.04, '3m': null, '6m': -0.05 },
  prices: { n: 10, rh: 20 },
  conditionPrices: { n: { lp: 8, mp: null, hp: null, dmg: null } },
  gradedPrices: { n: { psa10: 100 } },
  languages: null,
  ...fields,
});

/**
 * Answers with the last part of the key and the values as JSON, so that an expected text shows
 * both which key was used and what was passed to it.
 */
const t: Translate = (key, values) => `${key.split('.').at(-1)}${values ? JSON.stringify(values) : ''}`;
/**
 * A rate of 1 keeps amounts in the tests equal to their dollar values.
 */
const dollars = { code: 'USD', symbol: '$', name: '', symbol_native: '$', rate: 1 };

describe('what a cell draws of an item', () => {
  test('is the same object as long as the record is the same', () => {
    const known = item();
    // toBe compares identity, not content: a cell can skip its work only if the same record gives
    // the very same view.
    expect(toRowView('1', known, null)).toBe(toRowView('1', known, null));
    // Another record with equal content gets a view of its own, so the record's identity counts.
    expect(toRowView('1', item(), null)).not.toBe(toRowView('1', known, null));
    expect(toRowView('1', null, null)).toBe(toRowView('1', null, null));
    expect(toRowView('1', null, null, true)).toMatchObject({ name: '—', missing: true });
  });

  test('is quiet where no picture will come', () => {
    // Passes the view's own grid image, as the fill depends on whether a picture is there to wait
    // for.
    const fill = (view: ReturnType<typeof toRowView>) => imagePlaceholderFill(view, view.gridImage);
    // No record yet, only the item given as the third argument: a picture may still come, so the
    // fill is that of a skeleton.
    expect(fill(toRowView('1', null, item()))).toBe('var(--skeleton)');
    // The record is there and has no image, so nothing will load and the plain surface is used.
    expect(fill(toRowView('1', item({ image: null }), null))).toBe('var(--surface-elevated)');
  });

  // The second column leaves out the set's name, for lists where it is hidden. Parts that are
  // missing take their separators with them, down to an empty line.
  test.each([
    [{}, false, 'Tidepool #12'],
    [{}, true, '#12'],
    [{ nameLocal: 'ムーン' }, false, 'ムーン · Tidepool #12'],
    [{ nameLocal: 'ムーン' }, true, 'ムーン · #12'],
    [{ productType: 2 as const }, false, 'Tidepool · Sealed'],
    [{ productType: 2 as const }, true, 'Sealed'],
    [{ number: null, setName: null }, false, ''],
  ])('has the line under its name: %j', (fields, hidden, line) => {
    const view = toRowView('1', item(fields), null);
    expect(rowMeta(view, displayNames(view, false).secondary, hidden, 'Sealed')).toBe(line);
  });
});

/**
 * One ungraded NM copy of printing n in list 1, without a value of its own, so it is worth the
 * item's 10 dollars.
 */
const row = (fields: Partial<CollectionRow> = {}) =>
  ({
    listId: '1',
    itemId: '1',
    variant: 'n',
    condition: 'NM',
    language: null,
    grade: null,
    quantity: 1,
    customValue: null,
    customValueCurrency: null,
    modifierPercent: null,
    ...fields,
  }) as CollectionRow;

describe('copies', () => {
  // Has a cert, which groups don't carry.
  const psa10 = { company: 'psa', name: 'GEM-MT', number: 10, cert: '1' };
  // The converter returns amounts as they are, so a custom value of 3 counts as 3 dollars.
  const group = (rows: CollectionRow[], of = item(), scope: string | null = null) =>
    groupHoldings(rows, of, (amount) => amount, scope);

  test('that are alike make one line, over all lists or in one', () => {
    const rows = [row(), row({ listId: '2', condition: null }), row({ customValue: 3 })];
    // The NM copy and the one without a condition become one line of 2 at 10 dollars; the custom
    // value of 3 keeps the third apart.
    expect(group(rows).groups.map(({ quantity, unitUsd }) => [quantity, unitUsd])).toEqual([
      [2, 10],
      [1, 3],
    ]);
    expect(group(rows, item(), '2')).toMatchObject({ quantity: 1, totalUsd: 10 });
  });

  test('stand by their worth, and those without a price last', () => {
    // Printing x has no price, so its nine copies come last in spite of their number, and the
    // total is 100 + 10 + 8.
    const rows = [row({ variant: 'x', quantity: 9 }), row(), row({ grade: psa10 }), row({ condition: 'LP' })];
    expect(group(rows).groups.map(({ unitUsd }) => unitUsd)).toEqual([100, 10, 8, null]);
    expect(group(rows).totalUsd).toBe(118);
  });

  test('of sealed products have no condition, and odd languages no badge', () => {
    // The row still says NM, and "English" is a name rather than a language code; both must come
    // out as null.
    const [only] = group([row({ language: 'English' })], item({ productType: 2 })).groups;
    expect(only).toMatchObject({ condition: null, language: null });
  });

  test('are summed up when there is more than one', () => {
    const one = group([row()]);
    const three = group([row({ quantity: 3 })]);
    // The arrow function matters: map would otherwise pass the index as maxLines, and the single
    // copy at index 0 would get a summary.
    expect([one, three].map((holdings) => holdingsHasSummary(holdings))).toEqual([false, true]);
    // Lets null through, as the real formatter may, so that copiesA11y can put its dash there.
    const money = (usd: number | null) => usd && `$${usd}`;
    expect(copiesA11y(t, one, false, money as never)).toBe('yourCopies{"list":"nm ×1 $10"}');
    expect(copiesA11y(t, three, false, money as never)).toBe(
      'yourCopies{"list":"nm ×3 $10"}, copiesTotal $30',
    );
  });
});

// At 10 dollars now, a rise of 25% means 8 dollars before, hence +$2.00. A fall of 0.04% rounds to
// nothing in both numbers, so it has neither sign nor amount, while 0.05% still rounds to a cent.
test.each([
  ['7d', 1, '+$2.00 · +25.0%'],
  ['30d', 0, '0.0%'],
  ['6m', -1, '-$0.01 · -0.1%'],
  ['3m', 0, null],
] as const)('the price change over %s has the sign %d', (window, sign, text) => {
  const change = cellChange(item(), window, dollars);
  expect([change.sign, changeText(change)]).toEqual([sign, text]);
});

// The amount is multiplied by three, the percentage isn't.
test('the change of a card that is watched in three versions of its price is that of three', () =>
  expect(changeText(cellChange(item(), '7d', dollars, 3))).toBe('+$6.00 · +25.0%'));

// The first price differs from the headline by 37 cents and still counts as the same; a missing
// price never matches.
test.each([
  ['the card itself', 2180, true],
  ['a graded first edition', 9100, false],
  ['a version without a price', null, false],
])('in a watchlist, %s has the card’s change: %s', (_, usd, expected) => {
  expect(isHeadline(usd, item({ headline: 2180.37 }))).toBe(expected);
});

test('an estimate counts what cannot move as unchanged, and is shown once half of the rest is known', () => {
  const copies = (valueUsd: number | null, pct: number | null, grader: string | null = null) =>
    ({ unitUsd: valueUsd, valueUsd: valueUsd ?? 0, basis: 'market', grader, pct: { '7d': pct } }) as never;
  // The first copy was worth 100 / 1.25 = 80, the second counts as unchanged at 100, and the third
  // has no price and is skipped. Half of the 200 that can move is known, which just reaches the
  // limit.
  const estimate = estimateChange([copies(100, 25), copies(100, null), copies(null, 9)], '7d');
  expect(estimate).toMatchObject({ valueUsd: 200, pastUsd: 180, coverage: 0.5, shown: true });
  expect(estimate.coveredChangePct).toBeCloseTo(25);
  // A change of -100% has no past value to compute, so only 100 of 201 is covered, just under
  // half.
  expect(estimateChange([copies(100, 25), copies(101, -100)], '7d').shown).toBe(false);
  // Graded copies don't follow the market, so nothing is movable and there is no coverage to speak
  // of.
  expect(estimateChange([copies(100, 25, 'psa')], '7d')).toMatchObject({
    changePct: 0,
    coverage: null,
    shown: false,
  });
});

test('a graded price is named after its company only where it has its own', () => {
  const label = (company: string, name: string, number: number) =>
    gradedPriceLabel(t, { company, name, number });
  // The Black Label has a price of its own and keeps its company, whereas the 9 below is priced
  // alike for all graders.
  expect(label('bgs', 'Pristine (Black Label)', 10)).toBe('BGS 10 BL');
  expect(label('psa', 'MINT', 9)).toBe('allGraders{"grade":"9"}');
  expect(label('psa', 'NM-MT+', 8.5)).toBe('PSA 8.5');
});

// Printing n has its own LP price, 8 of 10, hence 80%. rh has none, so the usual 75% of 20 gives
// 15. An override hides the price but keeps the share, and an unpriced printing has only a share.
test.each([
  ['n', 'LP', false, { pct: 80, priceUsd: 8 }],
  ['rh', 'LP', false, { pct: 75, priceUsd: 15 }],
  ['rh', 'LP', true, { pct: 75, priceUsd: null }],
  ['x', 'MP', false, { pct: 53, priceUsd: null }],
] as const)('a copy of printing %s in %s is worth its share', (variant, condition, overrideOn, hint) =>
  expect(conditionHintParts(item(), variant, condition, overrideOn)).toEqual(hint),
);

test('a part that is missing goes with the separator behind it', () => {
  // Uses two different separators, so that the results show which of them went: without a
  // condition the semicolon disappears and the comma stays.
  const english: Translate = (_, values) => {
    const { variant, condition, qty } = values as Record<string, unknown>;
    return `${variant}, ${condition}; ${qty} copies`;
  };
  expect(entryRowA11yLabel(english, '', 'LP', 2, '$3')).toBe('LP · $3; 2 copies');
  expect(entryRowA11yLabel(english, 'Reverse', '', 2)).toBe('Reverse, 2 copies');
  expect(entryRowA11yLabel(english, '', '', 2)).toBe('2 copies');
});

test('a watched printing is spoken also where nothing else is known of the card', () => {
  const entry = { clientId: 'a', itemId: '1', rowId: '', addedAt: 0, variant: 'rh', grade: null };
  const spoken = watchedA11y(t, { hasPrintings: false, versions: [{ entry, unitUsd: null }] });
  // Asks for some word before the separator, since the printing must be named although
  // hasPrintings is false.
  expect(spoken).toMatch(/\S+ · raw/);
});
