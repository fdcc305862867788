/*
 * Checks how picking a value turns one filter into the next, from plain attributes to the rarity
 * chips, whose names can stand for one another. The tables give the filter before and after, and
 * attributes left without a choice must vanish from the result.
 */
import { expect, test } from 'vitest';
import type { CardFilter } from '.';
import { isEnergyType, rarityChipOn, setFilterSelection, toggleRarityChip } from './selection';

const pick = (...values: string[]) => Object.fromEntries(values.map((value) => [value, true]));
const value = pick('min:5');

// Picking "sealed" drops what only cards have and keeps region and price. Picking "card" a second
// time takes the choice back, so nothing is cleared and sealedType stays.
test.each<[attribute: string, value: string, before: CardFilter, after: CardFilter]>([
  [
    'productType',
    'sealed',
    {
      ...{ rarity: pick('Rare'), types: pick('Fire'), grading: pick('raw'), variantOwned: pick('n') },
      ...{ region: pick('jp'), value },
    },
    { productType: pick('sealed'), region: pick('jp'), value },
  ],
  [
    'productType',
    'card',
    { sealedType: pick('tin'), rarity: pick('Rare') },
    { productType: pick('card'), rarity: pick('Rare') },
  ],
  [
    'productType',
    'card',
    { productType: pick('card'), sealedType: pick('tin') },
    { sealedType: pick('tin') },
  ],
  ['region', 'jp', { region: pick('en') }, { region: pick('jp') }],
  ['region', '', { region: pick('en') }, {}],
  ['subtypes', 'Basic', { subtypes: pick('Basic') }, {}],
  ['subtypes', 'Basic', { subtypes: pick('Stage 1') }, { subtypes: pick('Stage 1', 'Basic') }],
])('choosing %s %j', (attribute, value, before, after) => {
  // The copy shows that the filter passed in isn't changed in place.
  const copy = structuredClone(before);
  expect(setFilterSelection(attribute, value, before)).toEqual(after);
  expect(before).toEqual(copy);
});

test('unknown rarities are picked together', () => {
  const unknown = pick('__unknown__');
  expect(['Not Set', 'None', 'Rare'].filter((name) => rarityChipOn(name, unknown))).toEqual([
    'Not Set',
    'None',
  ]);
});

// In the first row Rare Holo GX goes too, being of the same bucket and not present, while Double
// Rare stays because its own chip can still be pressed. The marker for unknown rarities goes only
// with a name that has no bucket.
test.each<[name: string, picked: string[], present: string[], left: string[]]>([
  [
    'Rare Holo V',
    ['Rare Holo V', 'Double Rare', 'Rare Holo GX'],
    ['Rare Holo V', 'Double Rare'],
    ['Double Rare'],
  ],
  ['Not Set', ['__unknown__', 'None', 'Rare'], ['Not Set', 'Rare'], ['Rare']],
  ['Rare', ['__unknown__', 'Rare'], ['Rare'], ['__unknown__']],
  ['Promo', ['Rare'], ['Rare', 'Promo'], ['Rare', 'Promo']],
])('pressing %s takes along what the list does not show', (name, picked, present, left) => {
  const after = toggleRarityChip({ rarity: pick(...picked) }, name, new Set(present));
  expect(after).toEqual({ rarity: pick(...left) });
});

// Case and blanks count here, unlike in the filter itself, which trims a card's types before
// comparing.
test('energy types are told exactly', () => {
  expect(['Fire', 'fire', ' Fire', 'Item'].filter(isEnergyType)).toEqual(['Fire']);
});
