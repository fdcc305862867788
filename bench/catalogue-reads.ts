/*
 * Times a search after each typed letter, and the loading of card records, on a page with one
 * installed catalogue. `measureAll` installs it, then types the words, loads the screens and times
 * plain frames one after another, so that no part competes with the next. The exported rows only
 * pick their figures from the shared `measurements`. Search and screen times are medians passed
 * through `atPhoneSpeed`, while the time of a plain frame is used as it comes.
 */
import type { Page } from 'playwright-core';
import { plainFrames } from './plain';
import { atPhoneSpeed, measuredOnce, median, withPageOnDisk, type Row } from './row';

type Bootstrap = typeof import('@app/lib/catalog/bootstrap');
type Cache = typeof import('@app/lib/catalog/itemCache');
type Db = typeof import('@app/lib/catalog/db');
type Hooks = typeof import('@app/lib/catalog/hooks');
type KeyValue = typeof import('@platform/keyValue');
type Search = typeof import('@app/lib/catalog/search');

const COMMON_WORDS = ['pikachu', 'charizard', 'energy', 'trainer'];
/** Over 2,000 cards have it, and each of them has to be ranked. */
const COMMONEST_WORD = 'ex';

/** Measured together, since installing some 30,000 cards takes long. */
const measurements = measuredOnce((bench) => withPageOnDisk(bench, measureAll));

async function measureAll(page: Page) {
  await page.evaluate(async () => {
    await (await platform<KeyValue>('keyValue')).loadKeyValues();
    await (await catalog<Bootstrap>('bootstrap')).bootstrapCategory(3);
  });
  // The five words have 31 letters together, so 30 rounds give 930 entries.
  const keys = await typed(page, [...COMMON_WORDS, COMMONEST_WORD]);
  const usual = (times: number[]) => atPhoneSpeed(median(times));
  // Keeps the entries whose query is the complete word, 30 for each word, and leaves out the
  // prefixes typed on the way to it.
  const wholeWord = (word: string) =>
    usual(keys.filter(({ query }) => query === word).map(({ whole }) => whole));
  // `search` takes the median over all letters, prefixes included, whereas `commonWord` is the
  // slowest of four medians, so that one slow word can't hide behind three quick ones.
  return {
    search: {
      measured: usual(keys.map(({ whole }) => whole)),
      against: usual(keys.map(({ alone }) => alone)),
    },
    commonWord: Math.max(...COMMON_WORDS.map(wholeWord)),
    commonestWord: wholeWord(COMMONEST_WORD),
    screen: await screens(page),
    plain: await plainFrames(page),
  };
}

/**
 * Types the words letter by letter, and times each letter until its results are rendered, and its SQL statement alone.
 */
const typed = (page: Page, words: string[]) =>
  page.evaluate(async (words) => {
    const { useSearch } = await catalog<Hooks>('hooks');
    const { buildSearchSql } = await catalog<Search>('search');
    const reader = await (await catalog<Db>('db')).getReaderDb();
    const search = followHook((query: string) => useSearch(query, { categoryId: 3 }), '' as string);
    const keys: { query: string; whole: number; alone: number }[] = [];
    for (let round = 0; round < 30; round++)
      for (const word of words)
        for (let length = 1; length <= word.length; length++) {
          const key = { query: word.slice(0, length), whole: 0, alone: 0 };
          // The assertion relies on the builder giving a statement for every query from a single
          // letter on. A null would throw here.
          const { sql, params } = buildSearchSql(key.query, { categoryId: 3 })!;
          const ways = {
            whole() {
              search.show(key.query);
              return search.until(({ loading }) => !loading);
            },
            // Returns only a length, so that transferring the ids isn't measured.
            alone: () => reader.first(`SELECT length(group_concat(id)) FROM (${sql})`, params),
          };
          // Both ways go first by turns, since the second one profits from caches.
          for (const way of round % 2 ? (['whole', 'alone'] as const) : (['alone', 'whole'] as const)) {
            // Each way is awaited before the other one starts, so the clock never covers both.
            const start = performance.now();
            await ways[way]();
            key[way] = performance.now() - start;
          }
          keys.push(key);
        }
    return keys;
  }, words);

/** The time until the data of a screen's cards are loaded, for a hundred screens. */
async function screens(page: Page): Promise<number> {
  const times = await page.evaluate(async () => {
    const { ensureItems } = await catalog<Cache>('itemCache');
    const reader = await (await catalog<Db>('db')).getReaderDb();
    // 3,600 cards make the hundred screens of 36. A smaller catalogue gives fewer screens, and
    // perhaps a shorter last one.
    const cards = await reader.all<{ id: number }>('SELECT id FROM items ORDER BY set_id, id LIMIT 3600');
    const times: number[] = [];
    // The slices don't overlap, so no screen asks for cards that an earlier one has already
    // loaded.
    for (let first = 0; first < cards.length; first += 36) {
      const ids = cards.slice(first, first + 36).map(({ id }) => id);
      const start = performance.now();
      await ensureItems(ids);
      times.push(performance.now() - start);
    }
    return times;
  });
  return atPhoneSpeed(median(times));
}

export const search: Row = {
  name: 'Search in 30,000 cards, from key to ids',
  against: 'its statement alone',
  unit: 'ms',
  good: 1.45,
  measure: async (bench) => (await measurements(bench)).search,
};

/**
 * Builds a row that holds one of the shared figures against the time of a plain frame. A figure
 * equal to that time comes to a ratio of 1.
 */
const withinFrame = (name: string, figure: 'commonWord' | 'commonestWord' | 'screen'): Row => ({
  name,
  against: 'a plain frame',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const { [figure]: measured, plain } = await measurements(bench);
    return { measured, against: plain.time };
  },
});

export const commonWord = withinFrame('Search for a common word', 'commonWord');
export const commonestWord = withinFrame('Search for what 2,000 cards have', 'commonestWord');
export const screen = withinFrame('Records of a screen of 36 cards', 'screen');
