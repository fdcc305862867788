/**
 * Recognises card backs by a perceptual hash of the whole card. It resembles the hash that the scanner uses, but that
 * one leaves out the lower part of a card.
 */
import { CARD_H, CARD_W } from './card';
import { project, type Homography } from '../plane';
import { median } from './straightEdges';
import type { Picture } from './strip';

/**
 * BackDesign is derived from this list, so a design has to be added here before row() accepts
 * hashes for it.
 */
export const DESIGNS = ['intl_standard', 'jp_new_back', 'jp_old_back'] as const;
export type BackDesign = (typeof DESIGNS)[number];

export interface BackHash {
  readonly design: BackDesign;
  /** 16 hexadecimal digits. */
  readonly hash64: string;
  /** 64 hexadecimal digits. */
  readonly hash256: string;
}

const row = (design: BackDesign, hash64: string, hash256: string): BackHash => ({ design, hash64, hash256 });

/** Hashes of known backs. A design has several, since prints vary. */
export const CENTERING_BACK_HASHES: readonly BackHash[] = [
  row(
    'intl_standard',
    '825ED87CC6C05D9E',
    '824A5EBCD8B27D38C74AC14C7CAD9E107273E1E64B2DA6963E79906E78CB8986',
  ),
  row(
    'intl_standard',
    '825ED87CC6C05D9E',
    'A24A5FFCD8B27D38C74AC34C7CAD9E127273E1664B0DA6947E71906E78CB8182',
  ),
  row(
    'intl_standard',
    '825ED874C6C07D9E',
    '824A5FECD8B07D38E70AC14C7DAD9E187273E166494DA69636F1906E78CBC986',
  ),
  row(
    'intl_standard',
    'A25ED83CC6D49D8A',
    'A3625EBCD8F43C5AC74AD5029CAD8B4C71FBE1B46F9186923CFA98667ACCC480',
  ),
  row('jp_new_back', '8874D63CC266761F', '8A7475D0D60E3D6ECA82E77877A61E6989CE3A65C958C19F847994C63466D92C'),
  row('jp_new_back', '8AF4D63C4A64741F', '8A74F5CCD61E3D7ACB80657875869E1589663B6DE958C19B073994B63462D8AC'),
  row('jp_new_back', '8274F43CD846761F', 'A2F075D0F4BE3C4ED928C74E772C1E318ADE1B256BD2C19F0C72C4C43CCDD868'),
  row('jp_new_back', '2A74D43CD8C67617', '2AF075D4D4BE3C6ED822C79A772C1E058B643A4D63D2C1938E739486BC4CE9EC'),
  row('jp_old_back', '88E6D872E0723FB4', '89CCE732D8CA723AE07073CC3E13B41695950DA4ED2CE72F098C1963F663CF8E'),
  row('jp_old_back', '89E6D863E0523FB4', '89CDE732D8CA635BE162539C3E31B41694951F84ED0CE76D0DAC3962966BC38E'),
  row('jp_old_back', '88E6D872E0F23EB4', '898CE632D8CA727AE17273DC3E32B416949D1F84ED24E72D0D8C99629663CF8E'),
  row('jp_old_back', '89E6D872E0723EB4', '898CE732D8CA7238E07273DC3E32B49695B50DA4ED0DE72D49C83962D663A78E'),
  row('jp_old_back', '09E6D872E0703FB5', '098DE732D8D2727AE062739C3E33B49D959D1BA4ED0CE72D0BA43972D66B428C'),
];

/** Real backs differ from their nearest row by up to 62 and 14 bits, other cards by 92 and more. */
const MOST_DIFFERENT = { bits256: 78, bits64: 20 };

/**
 * The card is reduced to 64 × 64 cells, and 16 frequencies are kept in each direction: 16 × 16
 * gives the 256 bits of the long hash. The known hashes hold only for these two values, so
 * changing either means computing the table anew.
 */
const SIDE = 64;
const WAVES = 16;
/**
 * The factors of an orthonormal discrete cosine transform, one run of SIDE values per wave. Wave 0
 * is constant, √(1/64) = 0.125; the others swing between about ±0.177.
 */
const COSINES = Float64Array.from({ length: WAVES * SIDE }, (_, at) => {
  const wave = Math.floor(at / SIDE);
  return Math.sqrt((wave ? 2 : 1) / SIDE) * Math.cos((Math.PI * wave * ((at % SIDE) + 0.5)) / SIDE);
});

/** Null for a front. A back counts whichever way up it lies. */
export function recogniseBack(picture: Picture, toPicture: Homography): BackDesign | null {
  const greys = greysOf(picture, toPicture);
  // Reversing the row-by-row list swaps both rows and columns, cell 0 with cell 4095, which is the
  // card turned by 180°. So the picture is sampled only once.
  for (const way of [greys, greys.toReversed()]) {
    const { hash64, hash256 } = hashBack(way);
    // Takes the first row within both limits, not the nearest one, so the order of the table
    // decides if rows of two designs should fit.
    const found = CENTERING_BACK_HASHES.find(
      (known) =>
        differentBits(known.hash256, hash256) <= MOST_DIFFERENT.bits256 &&
        differentBits(known.hash64, hash64) <= MOST_DIFFERENT.bits64,
    );
    if (found) return found.design;
  }
  // Also the result for a back that is too far from every row in both directions.
  return null;
}

/** The whole card in 64 × 64 cells, each the mean of a few points. */
function greysOf({ data, width, height }: Picture, toPicture: Homography): Float64Array {
  const POINTS = 3;
  return new Float64Array(SIDE * SIDE).map((_, cell) => {
    let sum = 0;
    for (let point = 0; point < POINTS ** 2; point++) {
      const column = (cell % SIDE) + ((point % POINTS) + 0.5) / POINTS;
      const line = Math.floor(cell / SIDE) + (Math.floor(point / POINTS) + 0.5) / POINTS;
      const [x, y] = project(toPicture, (column / SIDE) * CARD_W, (line / SIDE) * CARD_H);
      // A point beyond the picture takes the nearest pixel at its rim, so a card that is partly
      // cut off still gets a full grid.
      const across = Math.min(Math.max(Math.floor(x), 0), width - 1);
      const at = (Math.min(Math.max(Math.floor(y), 0), height - 1) * width + across) * 4;
      sum += 0.299 * data[at]! + 0.587 * data[at + 1]! + 0.114 * data[at + 2]!;
    }
    return sum / POINTS ** 2;
  });
}

/**
 * Transforms each line first and then adds it up down the columns, which gives the same sums as a
 * direct two-dimensional transform with about 82,000 multiplications instead of a million. Both
 * hashes are read from the one result.
 */
function hashBack(greys: ArrayLike<number>): Omit<BackHash, 'design'> {
  const strengths = new Float64Array(WAVES * WAVES);
  const ofRow = new Float64Array(WAVES);
  for (let line = 0; line < SIDE; line++) {
    ofRow.fill(0);
    for (let wave = 0; wave < WAVES; wave++) {
      for (let column = 0; column < SIDE; column++) {
        ofRow[wave]! += greys[line * SIDE + column]! * COSINES[wave * SIDE + column]!;
      }
    }
    for (let down = 0; down < WAVES; down++) {
      const share = COSINES[down * SIDE + line]!;
      for (let wave = 0; wave < WAVES; wave++) strengths[down * WAVES + wave]! += share * ofRow[wave]!;
    }
  }
  return { hash64: bitsOf(strengths, 8), hash256: bitsOf(strengths, WAVES) };
}

/** A bit for each of the lowest frequencies, without the mean brightness: whether it is stronger than the median. */
function bitsOf(strengths: Float64Array, waves: number): string {
  // The corner with the lowest frequencies: with 8 waves, entry 9 is row 1, column 1, which stands
  // at 17 in the table of 16 columns.
  const slowest = Array.from(
    { length: waves ** 2 },
    (_, at) => strengths[Math.floor(at / waves) * WAVES + (at % waves)]!,
  );
  // The first value is the mean brightness and is dropped; the 0 at the end keeps the count at 64
  // or 256, so that it divides into whole hexadecimal digits. Evenly brighter or more contrasty
  // greys leave the bits as they are, since the median scales along with the values.
  const values = [...slowest.slice(1), 0];
  const usual = median(values);
  let digits = '';
  for (let at = 0; at < values.length; at += 4) {
    // The first of four values becomes the highest bit: only the first above the median gives 8.
    const bits = values.slice(at, at + 4).reduce((digit, value) => digit * 2 + Number(value > usual), 0);
    digits += bits.toString(16).toUpperCase();
  }
  return digits;
}

/**
 * Compares digit by digit, since 64 bits are too many for an exact number. Both hashes must have
 * the same length.
 */
function differentBits(one: string, other: string): number {
  let count = 0;
  for (let at = 0; at < one.length; at++) {
    let bits = parseInt(one[at]!, 16) ^ parseInt(other[at]!, 16);
    // Each round clears the lowest bit that is set: 6 becomes 4, then 0, so two are counted.
    for (; bits; bits &= bits - 1) count++;
  }
  return count;
}
