/*
 * Checks the generated catalogue as it stands on one fixed day. The cards of all three categories
 * are composed once, while the module loads, and shared by the tests that look at cards; sealed
 * products are left out. The last test asks for sets itself, on two days a year apart.
 */
import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { CATEGORY_IDS } from '@formats/cardData';
import { readSpecies } from '@formats/species';
import { DAY, dayNumber } from '../moments.ts';
import { EDITION } from '../updates/downloads.ts';
import { publishedCards, publishedSets } from './catalogue.ts';
import type { Card } from './model.ts';

const at = dayNumber('2026-12-24') * DAY;
/**
 * Taken apart by position, so the names hold only while CATEGORY_IDS lists the categories in this
 * order.
 */
const [english, japanese, chinese] = CATEGORY_IDS.map((category) =>
  publishedCards(category, at).filter((card) => !card.sealed),
) as [Card[], Card[], Card[]];

test('the catalogue is the same on every machine', () => {
  const hash = createHash('sha256');
  for (const { id, name, number, rarity, artist, printings, drawing, worth } of [
    ...english,
    ...japanese,
    ...chinese,
  ]) {
    // Rounded to cents, so that tiny floating-point differences between machines don't change the
    // hash. The order of the cards counts as well.
    hash.update(JSON.stringify([id, name, number, rarity, artist, printings, drawing, worth?.toFixed(2)]));
  }
  // Devices keep what they have installed. When this fails because the catalogue was changed on purpose, they must
  // be told: raise EDITION, and write down the new pair.
  expect([EDITION, hash.digest('hex').slice(0, 16)]).toEqual([5, '0eb4dc6eb6112792']);
});

test('it has the size of a real one', () => {
  expect(english.length).toBeGreaterThan(30_000);
  expect(japanese.length).toBeGreaterThan(12_000);
  expect(chinese.length).toBeGreaterThan(4_000);
  const ids = [...english, ...japanese, ...chinese].map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);
});

test('every species and regional form has a card', () => {
  const shown = new Set(english.flatMap(({ dex }) => dex));
  // Compared as a list, so that a failure shows which species lack a card.
  expect(readSpecies().filter(({ id }) => !shown.has(id))).toEqual([]);
});

test('drawings come back in other sets and languages, under the same name and by the same artist', () => {
  // Where several English cards share a drawing, the map keeps the last of them.
  const first = new Map(english.map((card) => [card.drawing, card]));
  for (const catalogue of [japanese, chinese]) {
    const reprints = catalogue.filter(({ drawing }) => first.has(drawing));
    // Guards the loop below, which would pass without checking anything if no drawing were shared.
    expect(reprints.length).toBeGreaterThan(catalogue.length * 0.9);
    for (const { drawing, name, artist } of reprints) {
      expect({ name, artist }).toEqual({
        name: first.get(drawing)!.name,
        artist: first.get(drawing)!.artist,
      });
    }
  }
});

test('sets appear when their day has come', () => {
  const names = (day: string) => publishedSets(3, dayNumber(day) * DAY).map(({ name }) => name);
  const [today, later] = [names('2026-12-24'), names('2027-12-24')];
  expect(later.length).toBeGreaterThan(today.length + 5);
  // Sets may only be added: each name of the earlier day must still be there a year later.
  expect(later).toEqual(expect.arrayContaining(today));
});
