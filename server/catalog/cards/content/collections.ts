/** Sets that appear every year and bring cards of the last two years again. */
import type { CardSet } from '../model.ts';
import type { Reprint } from '../reprints.ts';

/** Series that the app lists behind all others. It recognises them by their names, and "Other" also by its id. */
export const MIXED_SERIES = {
  other: { id: 100018, name: 'Other', first: '1999-01-08' },
  kits: { id: 100019, name: 'Trainer Kits', first: '2003-12-05' },
  restaurant: { id: 100020, name: "McDonald's Promos", first: '2011-06-17' },
  league: { id: 100021, name: 'POP Series', first: '2004-09-03' },
};

export interface Collection {
  /** The id of the first year's set; those of the later years follow it. */
  id: number;
  series: keyof typeof MIXED_SERIES;
  kind: CardSet['kind'];
  years: [number, number];
  month: string;
  name(year: number): string;
  code(year: number): string;
  print: Reprint;
}

export const COLLECTIONS: Collection[] = [
  {
    id: 33001,
    series: 'restaurant',
    kind: 'collection',
    years: [2011, 2034],
    month: '06',
    name: (year) => `McDonald's Collection ${year}`,
    code: (year) => `MCD${year % 100}`,
    print: { cards: 12, numbers: 'anew', printings: ['n', 'h'], worth: 4 },
  },
  {
    id: 33101,
    series: 'league',
    kind: 'collection',
    years: [2004, 2012],
    month: '09',
    name: (year) => `POP Series ${year - 2003}`,
    code: (year) => `POP${year - 2003}`,
    print: { cards: 17, numbers: 'anew', printings: ['n'], worth: 6 },
  },
  {
    id: 33201,
    series: 'other',
    kind: 'deck',
    years: [2004, 2034],
    month: '11',
    name: (year) => `Championship Decks ${year}`,
    code: (year) => `CD${year % 100}`,
    print: { cards: 156, numbers: 'kept', printings: ['n'], worth: 0.7 },
  },
  {
    id: 33301,
    series: 'other',
    kind: 'collection',
    years: [2020, 2034],
    month: '04',
    name: (year) => `Prize Pack ${year - 2019}`,
    code: (year) => `PP${year - 2019}`,
    print: { cards: 150, numbers: 'kept', printings: ['stp'], worth: 1.5 },
  },
  {
    id: 33401,
    series: 'other',
    kind: 'collection',
    years: [2022, 2034],
    month: '11',
    name: (year) => `Holiday Calendar ${year}`,
    code: (year) => `HC${year % 100}`,
    print: { cards: 24, numbers: 'kept', printings: ['stp'], worth: 5 },
  },
];
