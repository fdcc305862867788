/*
 * Checks how grades become price tiers and labels, how stored prices are parsed, and which grades
 * are accepted from outside or count as equal. The helper builds grades without a certificate.
 */
import { expect, test } from 'vitest';
import {
  gradedPriceOf,
  gradeShortLabel,
  gradeTierKey,
  GRADING_SCALES,
  isScanGrade,
  parseGradedTiers,
  sameGradeKey,
} from './grading';

const grade = (company: string, name: string, number: number | null) => ({
  company,
  name,
  number,
  cert: null,
});

test.each([
  ['psa', 'GEM-MT', 10, 'psa10', 'PSA 10'],
  ['bgs', 'Pristine (Black Label)', 10, 'bgs10b', 'BGS 10 BL'],
  ['bgs', 'Pristine', 10, 'bgs10', 'BGS 10'],
  ['cgc', 'Pristine', 10, 'cgc10p', 'CGC 10 PR'],
  ['cgc', 'Gem Mint', 10, 'cgc10', 'CGC 10'],
  ['sgc', 'Pristine (Gold Label)', 10, 'sgc10', 'SGC 10'],
  ['ags', 'Legendary', 10, 'ags10', 'AGS 10'],
  ['cgc', 'NM/Mint+', 8.5, '8.5', 'CGC 8.5'],
  ['psa', 'Authentic', null, null, 'PSA AUTH'],
])('%s %s %s', (company, name, number, tier, label) => {
  expect(gradeTierKey(grade(company, name, number))).toBe(tier);
  expect(gradeShortLabel(grade(company, name, number))).toBe(label);
});

test('graded prices are read from the catalogue, and only usable ones', () => {
  // A price of 0, a price given as text and an unknown tier are each dropped without spoiling the
  // rest.
  const tiers = parseGradedTiers('{"psa10":1200,"bgs10":0,"9":"45","8.5":20,"x":1}');
  expect(tiers).toEqual({ psa10: 1200 });
  // Broken JSON counts as an empty record instead of throwing, and a record without a usable price
  // gives null.
  for (const text of ['{"psa10":-1}', '{', '[1]', '7', 'null', '', null])
    expect(parseGradedTiers(text)).toBeNull();
  expect(gradedPriceOf(tiers, grade('psa', 'GEM-MT', 10))).toBe(1200);
  // A 10 is priced for its own company, so psa10 doesn't serve a CGC 10, while the plain 9 below
  // serves CGC too.
  expect(gradedPriceOf(tiers, grade('cgc', 'Gem Mint', 10))).toBeNull();
  expect(gradedPriceOf({ '9': 45 }, grade('cgc', 'Mint', 9))).toBe(45);
  expect(gradedPriceOf({ '9': 45 }, null)).toBeNull();
});

test('a grade from outside is checked', () => {
  for (const [company, scale] of Object.entries(GRADING_SCALES))
    for (const { name, number } of scale) expect(isScanGrade(grade(company, name, number))).toBe(true);
  // Company ids are case-sensitive, names have 1 to 40 characters, and numbers run from 1 to 10 in
  // halves: 9.25 doubled is 18.5, which isn't whole.
  const wrong = [
    grade('PSA', 'GEM-MT', 10),
    grade('psa', '', 10),
    grade('psa', 'x'.repeat(41), 10),
    ...[0, 10.5, 9.25, NaN].map((number) => grade('psa', 'MINT', number)),
    null,
    'psa',
  ];
  expect(wrong.filter(isScanGrade)).toEqual([]);
});

test('certificates make no difference between grades', () => {
  const mint = grade('psa', 'MINT', 9);
  expect(sameGradeKey(mint, { ...mint, cert: '1' } as never)).toBe(true);
  // Null and undefined both mean no grade, so they equal each other but no real grade.
  expect([sameGradeKey(mint, null), sameGradeKey(null, undefined)]).toEqual([false, true]);
});
