/*
 * Turns the text of a hash file into a checked `HashSnapshot`, or throws an error whose message
 * can be shown and logged. Parsing deals with the form of the file and the category it belongs to;
 * whether its hashes suit this app is a separate question, which callers put to `hashParamsMatch`
 * afterwards. `paramsMismatch` words the answer for them.
 */
import type { CategoryId } from '@formats/cardData';
import { CROP_TOP_RATIO, FADE_RATIO } from '@formats/pictureHash';
import { fieldsOf, type Fields } from '@app/utils/validation';

/** A card's hashes in hexadecimal digits, with whatever else the file says of it. */
export interface HashEntry {
  id: number | string;
  hash64: string;
  hash256: string;
}

export interface HashSnapshot {
  categoryId: CategoryId;
  version: unknown;
  cropTopRatio: number;
  fadeRatio: number;
  cards: HashEntry[];
  count: number;
  /**
   * How many entries lacked a hash; they are missing from `cards` and `count`.
   */
  droppedCount: number;
}

const TOLERANCE = 0.000001;
const PREVIEW_LENGTH = 80;

/** Fails with an error that says what is wrong with the file. */
export function parseHashSnapshotJson(text: string, category: CategoryId): HashSnapshot {
  // Made before parsing, because both the JSON error and the malformed error quote it. White space
  // is folded to keep the message on one line.
  const preview = JSON.stringify(text.slice(0, PREVIEW_LENGTH).replace(/\s+/g, ' '));
  const file = parse(text, preview);
  // Has to come before the check of `cards`, or a server's answer such as status 404 with 'gone'
  // would be reported as a malformed file.
  if (file.statusCode !== undefined && file.cards === undefined)
    throw new Error(
      `Hash snapshot server error (status ${file.statusCode ?? '?'}): ${file.message ?? 'unknown'}`,
    );
  if (!Array.isArray(file.cards) || typeof file.categoryId !== 'number')
    throw new Error(`Hash snapshot is malformed (preview: ${preview}).`);
  if (file.categoryId !== category)
    throw new Error(`Hash snapshot categoryId ${file.categoryId} does not match requested ${category}.`);
  const cards = file.cards.filter(isEntry);
  return {
    categoryId: category,
    version: file.version,
    cropTopRatio: ratio(file.cropTopRatio, CROP_TOP_RATIO),
    fadeRatio: ratio(file.fadeRatio, FADE_RATIO),
    cards,
    count: cards.length,
    droppedCount: file.cards.length - cards.length,
  };
}

function parse(text: string, preview: string): Fields {
  try {
    return fieldsOf(JSON.parse(text));
  } catch (error) {
    throw new Error(`Hash snapshot is not valid JSON (preview: ${preview}): ${(error as Error).message}`, {
      cause: error,
    });
  }
}

/**
 * A file that leaves a ratio out gets the app's own and so passes `hashParamsMatch`. Text that is
 * no number becomes NaN, which fails that comparison.
 */
const ratio = (value: unknown, otherwise: number) => (value == null ? otherwise : Number(value));

/**
 * Looks at the two hashes but not at `id`. A null entry is read as an empty object and dropped
 * instead of throwing.
 */
function isEntry(entry: unknown): entry is HashEntry {
  const { hash64, hash256 } = (entry ?? {}) as Partial<HashEntry>;
  return typeof hash64 === 'string' && hash64 !== '' && typeof hash256 === 'string' && hash256 !== '';
}

/** Hashes that were made in another way than the camera's would match nothing. */
export const hashParamsMatch = ({ cropTopRatio, fadeRatio }: HashSnapshot): boolean =>
  Math.abs(cropTopRatio - CROP_TOP_RATIO) <= TOLERANCE && Math.abs(fadeRatio - FADE_RATIO) <= TOLERANCE;

export const paramsMismatch = ({ categoryId, cropTopRatio, fadeRatio }: HashSnapshot): string =>
  `hash params mismatch for ${categoryId}: crop ${cropTopRatio}, fade ${fadeRatio}`;
