/*
 * Builds one small artist index and checks its order, its counts per region and its search, then
 * pins some region tint colours. The first two tests share the index, so a new row can change what
 * both expect.
 */
import { expect, test } from 'vitest';
import { buildArtistIndex, filterArtists } from './artistIndex';
import { REGION_TINT } from '../regionTints';

const index = buildArtistIndex([
  { categoryId: 3, artist: 'Studio 10', n: 4 },
  { categoryId: 3, artist: 'Ab Cdé-Fg', n: 1 },
  { categoryId: 85, artist: 'Ab Cdé-Fg', n: 2 },
  { categoryId: 85, artist: 'ガイ', n: 2 },
  { categoryId: 3, artist: '“studio” 2', n: 5 },
  { categoryId: 1001, artist: 'AB CDE-FG', n: 3 },
  { categoryId: 3, artist: '…', n: 1 },
]);

test('artists stand in one order, each once for exactly their name', () => {
  // '…' sorts first because its sort key is empty. The collator ties both Latin spellings, so code
  // units put 'AB' before 'Ab'.
  expect(index.map(({ name, counts }) => [name, counts])).toEqual([
    ['…', { en: 1 }],
    ['AB CDE-FG', { zh: 3 }],
    ['Ab Cdé-Fg', { en: 1, jp: 2 }],
    ['“studio” 2', { en: 5 }],
    ['Studio 10', { en: 4 }],
    ['ガイ', { jp: 2 }],
  ]);
});

test('they are found by the beginnings of words, however typed', () => {
  const found = (query: string) => filterArtists(index, query).length;
  // 'ｃｄé' folds to 'cde' and 'ガ' to 'カ', while '- ' holds no word and so returns the whole index.
  expect(['FG ab', 'ｃｄé', 'bc', 'カ', '- '].map(found)).toEqual([2, 2, 0, 1, index.length]);
});

test('the text of each tint can be read on it', () => {
  expect(REGION_TINT.light.en).toEqual({
    background: 'rgba(0,150,136,0.14)',
    border: 'rgba(0,150,136,0.45)',
    text: 'rgb(0,107,97)',
  });
  const texts = [REGION_TINT.light, REGION_TINT.dark].flatMap((tints) => [tints.jp.text, tints.zh.text]);
  expect(texts).toEqual(['rgb(178,44,41)', 'rgb(120,101,0)', 'rgb(241,150,148)', 'rgb(255,214,0)']);
});
