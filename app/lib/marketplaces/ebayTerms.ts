/**
 * The words by which eBay's listings are told apart. In its searches a phrase stands in double quotes, a list in
 * brackets matches any of its members, and a minus sign before a list leaves out whatever holds one of them.
 */
import type { VariantCode } from '@app/lib/catalog/variantTypes';

export const EBAY_PSA_GRADES = [10, 9, 8, 7, 6, 5, 4, 3, 2, 1] as const;
export type EbayGrade = 'any' | 'ungraded' | `psa${(typeof EBAY_PSA_GRADES)[number]}`;
export const EBAY_GRADES: readonly EbayGrade[] = [
  'any',
  'ungraded',
  ...EBAY_PSA_GRADES.map((grade) => `psa${grade}` as const),
];
export const isEbayGrade = (value: unknown): value is EbayGrade => EBAY_GRADES.includes(value as EbayGrade);

// prettier-ignore
export const EBAY_GRADED_TERMS = [
  'psa', 'bgs', 'cgc', 'sgc', 'beckett', 'graded', 'slab', 'slabbed', 'psa10', 'psa9', 'ags', 'hga', 'gma',
];
/** Other words that sellers use for a grade. */
export const EBAY_PSA_SYNONYMS: Readonly<Record<number, readonly string[]>> = {
  10: ['"psa gem mint 10"', '"psa gem mt 10"'],
  9: ['"psa mint 9"'],
};
/** Words of listings whose seller only hopes for a grade, or that another company has graded. */
// prettier-ignore
export const EBAY_GRADE_NOISE_TERMS = [
  'candidate', 'potential', 'ready', 'worthy', 'possible', 'raw', 'ungraded', 'cgc', 'bgs', 'sgc', 'beckett',
];
export const EBAY_NOISE_TERMS = ['lot', 'bulk', 'choose', 'pick', 'bundle', 'digital', 'code', 'online'];
// prettier-ignore
export const EBAY_FAKE_TERMS = ['pack', 'custom', 'fake', 'proxy', 'orica', 'replica', 'ptcgo', 'ptcgl'];

interface PrintingTerms {
  /** A listing must contain one word of each list. */
  require: readonly (readonly string[])[];
  /** The words that identify this printing, for excluding it when another one is wanted. */
  marks: readonly string[];
  /** A pattern on a reverse holo, whose listings may well say "reverse". */
  onReverse?: true;
}

const oneOf = (...words: string[]): PrintingTerms => ({ require: [words], marks: words });
const pattern = (...words: string[]): PrintingTerms => ({ ...oneOf(...words), onReverse: true });

const FIRST_EDITION = oneOf('1st', '"first edition"');
const SHADOWLESS = oneOf('shadowless');

export const PRINTING_TERMS: Readonly<Record<VariantCode, PrintingTerms>> = {
  h: { require: [['holo', 'holofoil']], marks: [] },
  rh: { require: [['reverse', 'rev']], marks: ['reverse'] },
  mh: oneOf('mirror'),
  ci: oneOf('"cracked ice"'),
  ch: oneOf('cosmos', 'cosmo'),
  rch: {
    require: [
      ['reverse', 'rev'],
      ['cosmos', 'cosmo'],
    ],
    marks: ['cosmos', 'cosmo'],
    onReverse: true,
  },
  pb: pattern('"poke ball"', 'pokeball', '"poké ball"', 'pokéball'),
  mb: pattern('"master ball"', 'masterball'),
  fb: pattern('"friend ball"', 'friendball'),
  lb: pattern('"love ball"', 'loveball'),
  db: pattern('"dusk ball"', 'duskball'),
  qb: pattern('"quick ball"', 'quickball'),
  es: pattern('"energy symbol"', '"energy pattern"'),
  tr: { ...pattern('"rocket pattern"', '"team rocket pattern"'), marks: ['"rocket pattern"'] },
  fi: FIRST_EDITION,
  fih: FIRST_EDITION,
  sh: SHADOWLESS,
  shh: SHADOWLESS,
  sta: oneOf('staff'),
  pcs: oneOf('"pokemon center"', '"pokémon center"'),
  stp: oneOf('stamped', 'stamp'),
  cf: oneOf('"cold foil"'),
};

/** Sets that sellers name in a way of their own, or that are easily mistaken for others. */
export const EBAY_SET_RULES = {
  noNumber: new Set([2686, 23520]),
  jumbo: 1528,
  best: 1455,
  ttbb: 3179,
  ttbb24: 23561,
  cdc: 2155,
  base1: 604,
  ru1: 1433,
  base6: 1374,
  si1: 648,
  svp: 22872,
} as const;

export const MCDONALDS_SERIES = "McDonald's Promos";
export const TRAINER_KITS_SERIES = 'Trainer Kits';
export const POP_SERIES = 'POP Series';

export const EBAY_SYMBOL_WORDS: Readonly<Record<string, string>> = {
  '\u2605': 'star',
  '\u03b4': 'delta',
  '\u25c7': 'prism',
};
