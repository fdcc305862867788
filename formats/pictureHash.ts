/**
 * The perceptual hash by which a card is recognised: the service publishes it for every card, and the scanner computes
 * it from a camera frame. It covers the upper part of an upright card, where the art is. Each bit tells whether one of
 * the low frequencies in its brightness is stronger than the median. Uneven light, colours and the printed text hardly
 * change it.
 */

/** The share of the card's height, from the top, that is hashed. */
export const CROP_TOP_RATIO = 0.6;
/** The share of that crop over which it fades out towards its upper and lower edge; to the sides it is half. */
export const FADE_RATIO = 0.2;

/** The crop is shrunk to a field of this many columns and rows before it is hashed. */
export const FIELD_COLUMNS = 32;
export const FIELD_ROWS = 32;

export interface GreyPicture {
  /** One number a pixel, row by row; any range. */
  pixels: ArrayLike<number>;
  width: number;
  height: number;
}

export interface PictureHash {
  /** 16 hexadecimal digits. */
  hash64: string;
  /** 64 hexadecimal digits. */
  hash256: string;
}

export function hashPicture(picture: GreyPicture): PictureHash {
  return hashField(shrinkCrop(picture));
}

export function greyOf(rgba: ArrayLike<number>, width: number, height: number): GreyPicture {
  const pixels = new Uint8Array(width * height);
  for (let at = 0, from = 0; at < pixels.length; at++, from += 4) {
    pixels[at] = (rgba[from]! * 77 + rgba[from + 1]! * 150 + rgba[from + 2]! * 29) >> 8;
  }
  return { pixels, width, height };
}

/** Hashes a crop that has been shrunk already: `FIELD_COLUMNS` × `FIELD_ROWS` greys, row by row. */
export function hashField(field: ArrayLike<number>): PictureHash {
  let sum = 0;
  for (let row = 0, at = 0; row < FIELD_ROWS; row++) {
    for (let column = 0; column < FIELD_COLUMNS; column++, at++) {
      sum += field[at]! * ROW_WEIGHTS[row]! * COLUMN_WEIGHTS[column]!;
    }
  }
  const mean = sum / WHOLE_WEIGHT;

  for (let row = 0; row < FIELD_ROWS; row++) {
    for (let wave = 0; wave < WAVES; wave++) {
      let value = 0;
      for (let column = 0; column < FIELD_COLUMNS; column++) {
        value += (field[row * FIELD_COLUMNS + column]! - mean) * WAVES_ACROSS[wave * FIELD_COLUMNS + column]!;
      }
      rowStrengths[row * WAVES + wave] = value;
    }
  }

  strengths.fill(0);
  for (let down = 0; down < WAVES; down++) {
    for (let row = 0; row < FIELD_ROWS; row++) {
      const share = WAVES_DOWN[down * FIELD_ROWS + row]!;
      for (let wave = 0; wave < WAVES; wave++) {
        strengths[down * WAVES + wave]! += share * rowStrengths[row * WAVES + wave]!;
      }
    }
  }
  return { hash64: bitsAboveMedian(8), hash256: bitsAboveMedian(WAVES) };
}

/** Averages the crop into the field's cells; pixels on a cell's edge count for both by their share. */
function shrinkCrop({ pixels, width, height }: GreyPicture): Float64Array {
  const field = new Float64Array(FIELD_COLUMNS * FIELD_ROWS);
  const columns = cellsOf(width, FIELD_COLUMNS, width);
  const rows = cellsOf(height * CROP_TOP_RATIO, FIELD_ROWS, height);
  for (let row = 0; row < FIELD_ROWS; row++) {
    const { first: top, shares: rowShares } = rows[row]!;
    for (let column = 0; column < FIELD_COLUMNS; column++) {
      const { first: left, shares } = columns[column]!;
      let value = 0;
      for (let y = 0; y < rowShares.length; y++) {
        let line = 0;
        const start = (top + y) * width + left;
        for (let x = 0; x < shares.length; x++) line += pixels[start + x]! * shares[x]!;
        value += line * rowShares[y]!;
      }
      field[row * FIELD_COLUMNS + column] = value;
    }
  }
  return field;
}

/** For each cell along one side: its first pixel, and how much each pixel from there on counts. */
function cellsOf(length: number, cells: number, pixels: number): { first: number; shares: number[] }[] {
  const size = length / cells;
  return Array.from({ length: cells }, (_, cell) => {
    const from = cell * size;
    const to = from + size;
    const first = Math.min(Math.floor(from), pixels - 1);
    const last = Math.min(Math.max(Math.ceil(to), first + 1), pixels);
    const covered = Array.from({ length: last - first }, (_, at) =>
      Math.max(0, Math.min(to, first + at + 1) - Math.max(from, first + at)),
    );
    const whole = covered.reduce((sum, share) => sum + share, 0);
    return { first, shares: covered.map((share) => share / whole) };
  });
}

/**
 * The number of frequencies in each direction, beginning with half a wave over the whole crop. The constant part is
 * left out, since it only depends on the light.
 */
const WAVES = 16;

/** The crop's edges count less: names, borders and text boxes lie there, in which reprints differ. */
const COLUMN_WEIGHTS = weights(FIELD_COLUMNS, FADE_RATIO / 2);
const ROW_WEIGHTS = weights(FIELD_ROWS, FADE_RATIO);
const WHOLE_WEIGHT = total(COLUMN_WEIGHTS) * total(ROW_WEIGHTS);

const WAVES_ACROSS = waves(COLUMN_WEIGHTS);
const WAVES_DOWN = waves(ROW_WEIGHTS);

// Buffers that are reused: thousands of hashes are computed in a row, and new arrays would cost more than the sums.
const rowStrengths = new Float64Array(FIELD_ROWS * WAVES);
const strengths = new Float64Array(WAVES * WAVES);
const lowStrengths = new Float64Array(8 * 8);

function weights(length: number, fade: number): Float64Array {
  return Float64Array.from({ length }, (_, at) => {
    const inwards = Math.min(at + 0.5, length - at - 0.5) / length;
    return Math.min(1, inwards / fade) ** 2;
  });
}

function total(values: Float64Array): number {
  return values.reduce((sum, value) => sum + value, 0);
}

function waves(weights: Float64Array): Float64Array {
  const { length } = weights;
  const table = new Float64Array(WAVES * length);
  for (let wave = 0; wave < WAVES; wave++) {
    for (let at = 0; at < length; at++) {
      table[wave * length + at] = weights[at]! * Math.cos((Math.PI * (wave + 1) * (at + 0.5)) / length);
    }
  }
  return table;
}

function bitsAboveMedian(side: number): string {
  const chosen = side === WAVES ? strengths : lowStrengths;
  if (chosen === lowStrengths) {
    for (let row = 0; row < side; row++) {
      for (let wave = 0; wave < side; wave++) chosen[row * side + wave] = strengths[row * WAVES + wave]!;
    }
  }
  const sorted = chosen.slice().sort();
  const median = (sorted[sorted.length / 2 - 1]! + sorted[sorted.length / 2]!) / 2;
  let text = '';
  for (let at = 0; at < chosen.length; at += 4) {
    const digit =
      (chosen[at]! > median ? 8 : 0) +
      (chosen[at + 1]! > median ? 4 : 0) +
      (chosen[at + 2]! > median ? 2 : 0) +
      (chosen[at + 3]! > median ? 1 : 0);
    text += digit.toString(16);
  }
  return text;
}
