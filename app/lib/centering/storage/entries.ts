/** Saved results as they are stored, and how to read what may have been stored by any version. */
import { DESIGNS, type BackDesign } from '@platform/vision/centering';
import { isLanguageCode, type CardLanguage } from '@app/lib/catalog/languages';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { fieldsOf, isFilledText, isNumber, isObject, isText } from '@app/utils/validation';
import {
  CARD_H,
  CARD_W,
  faceDetectedLayout,
  faceLayout,
  innerLineFromEdge,
  LINE_IDS,
  outerLinesDefault,
  perSide,
  SIDES,
  type CardLayout,
  type FaceFlags,
  type LineSet,
} from '../geometry';
import type { FaceId } from '../slotRule';

export interface FaceFileNames {
  /** File names in the folder of the results. */
  readonly imagePath: string;
  readonly thumbPath: string;
}

/**
 * sanitizeFace gives every field here a usable value, so readers need no checks for missing ones.
 * Paths may be empty text, though, and design may be null.
 */
export interface CenteringFace extends FaceFileNames {
  readonly face: FaceId;
  /**
   * Null also when the stored design is not among DESIGNS.
   */
  readonly design: BackDesign | null;
  readonly layout: CardLayout;
  /** The layout and lines as measured, for resetting the face to them. */
  readonly detectedLayout: CardLayout;
  readonly pxPerMm: number;
  readonly marginMm: number;
  readonly imageW: number;
  readonly imageH: number;
  readonly lines: LineSet;
  readonly detectedLines: LineSet;
  readonly flags: FaceFlags;
  /**
   * Anything stored other than 'bestGuess' is read as 'clean'.
   */
  readonly lockKind: 'clean' | 'bestGuess';
}

/** The card of the catalogue that was measured. */
export interface CenteringMatch {
  readonly id: string;
  readonly name: string;
  readonly number: string;
  readonly setName: string;
  readonly rarity: string;
  readonly variant?: VariantCode;
  /** A printing of the older generation that can't be translated yet. */
  readonly v3Variant?: string;
  readonly language?: CardLanguage;
}

export interface CenteringEntry {
  readonly id: string;
  /** Milliseconds since 1970. */
  readonly createdAt: number;
  /**
   * An entry read by sanitizeEntry has at least one face: front is null only when there is a back.
   */
  readonly front: CenteringFace | null;
  readonly back: CenteringFace | null;
  readonly match?: CenteringMatch;
}

const textOf = (value: unknown): string => (isText(value) ? value : '');
/**
 * Falls back both for a value that is no number and for a number out of range, so a stored pxPerMm
 * of -1 is read as 10.
 */
const numberOf = (value: unknown, isGood: (value: number) => boolean, otherwise: number): number =>
  isNumber(value) && isGood(value) ? value : otherwise;

/**
 * Checks the form, not a list of known codes: a lower-case letter, then up to 15 lower-case
 * letters, digits or underscores. 'NO' fails, while a code added later passes without a change
 * here.
 */
export const isKnownVariant = (value: unknown): value is VariantCode =>
  isText(value) && /^[a-z][a-z0-9_]{0,15}$/.test(value);

/** Null for a value that no version can have stored as a result. */
export function sanitizeEntry(row: unknown): CenteringEntry | null {
  if (!isObject(row) || !isFilledText(row.id)) return null;
  // The back is read first, because whether a front must be made up depends on it.
  const back = isObject(row.back) ? sanitizeFace(row.back, 'back') : null;
  // With neither face stored, a front is built from the usual values, which keeps the rule that an
  // entry has a face.
  const front = isObject(row.front) || !back ? sanitizeFace(row.front, 'front') : null;
  const match = sanitizeMatch(row.match);
  const createdAt = numberOf(row.createdAt, () => true, 0);
  // Spreading undefined adds nothing, so an entry without a usable match has no match key at all.
  return { id: row.id, createdAt, front, back, ...(match && { match }) };
}

function sanitizeMatch(match: unknown): CenteringMatch | undefined {
  // Id and name are required, and without them the whole match is dropped. The other texts may be
  // empty, and a variant or language of the wrong form is left out.
  if (!isObject(match) || !isFilledText(match.id) || !isFilledText(match.name)) return undefined;
  const { id, name, number, setName, rarity, variant, v3Variant, language } = match;
  return {
    id,
    name,
    number: textOf(number),
    setName: textOf(setName),
    rarity: textOf(rarity),
    ...(isKnownVariant(variant) && { variant }),
    ...(isKnownVariant(v3Variant) && { v3Variant }),
    ...(isLanguageCode(language) && { language }),
  };
}

/**
 * The side comes from the caller and not from the stored face field, so a back that was stored as
 * 'front' is still read as a back.
 */
function sanitizeFace(value: unknown, face: FaceId): CenteringFace {
  const stored = fieldsOf(value);
  const pxPerMm = numberOf(stored.pxPerMm, (each) => each > 0, 10);
  const marginMm = numberOf(stored.marginMm, (each) => each >= 0, 4);
  // The size of a picture that shows the card with its margin on both sides. A width of 63 mm with
  // a margin of 4 at 10 pixels per mm gives (63 + 8) * 10 = 710.
  const pixels = (length: number) => Math.round((length + 2 * marginMm) * pxPerMm);
  return {
    face,
    design: DESIGNS.find((design) => design === stored.design) ?? null,
    layout: faceLayout(stored),
    detectedLayout: faceDetectedLayout(stored),
    imagePath: textOf(stored.imagePath),
    thumbPath: textOf(stored.thumbPath),
    pxPerMm,
    marginMm,
    imageW: numberOf(stored.imageW, (each) => each > 0, pixels(CARD_W)),
    imageH: numberOf(stored.imageH, (each) => each > 0, pixels(CARD_H)),
    lines: sanitizeLines(stored.lines),
    detectedLines: sanitizeLines(stored.detectedLines),
    flags: sanitizeFlags(stored.flags),
    lockKind: stored.lockKind === 'bestGuess' ? 'bestGuess' : 'clean',
  };
}

/** Without all lines, the others are dropped too: one unreadable line makes them worthless. */
function sanitizeLines(value: unknown): LineSet {
  const stored = fieldsOf(value);
  // Picks a and b alone, so other stored fields of a line are not carried along.
  const lines = LINE_IDS.map((id) => {
    const { a, b } = fieldsOf(stored[id]);
    return [id, { a, b }] as const;
  });
  // Number.isFinite converts nothing: a number stored as text fails, as does a line with a but no
  // b.
  if (lines.every(([, { a, b }]) => Number.isFinite(a) && Number.isFinite(b)))
    return Object.fromEntries(lines) as unknown as LineSet;
  // The set is rebuilt with a line for each side, outer and inner, so that code using a LineSet
  // finds its lines even when nothing usable was stored.
  const inner = Object.fromEntries(SIDES.map((side) => [`inner_${side}`, innerLineFromEdge(side, null)]));
  return { ...outerLinesDefault(), ...inner } as LineSet;
}

function sanitizeFlags(value: unknown): FaceFlags {
  const stored = fieldsOf(value);
  // Strictly true counts. A stored 1 or a missing side is read as false.
  return perSide((side) => {
    const flags = fieldsOf(stored[side]);
    return {
      doubt: flags.doubt === true,
      unstable: flags.unstable === true,
      missing: flags.missing === true,
      edited: flags.edited === true,
    };
  });
}
