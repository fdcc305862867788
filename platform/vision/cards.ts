/** What is found in a picture. All places are fractions of the picture's width and height. */

export type Point = readonly [x: number, y: number];
/** Four corners in order around the card, from its own upper left. */
export type Quad = readonly [Point, Point, Point, Point];

/** A card of the catalogue that looks like the one in the picture. */
export interface Match {
  readonly id: string;
  readonly name?: string;
}

/** By how many bits two hashes of one card may differ. */
export interface MatchLimits {
  readonly maxDistance64: number;
  readonly maxDistance256: number;
}

export interface HashPair {
  /** 16 hexadecimal digits. */
  readonly hash64: string;
  /** 64 hexadecimal digits. */
  readonly hash256: string;
}

export interface DetectedCard extends HashPair {
  readonly corners: Quad;
  /** From 0 to 1: how much of the outline is there to be seen. */
  readonly confidence: number;
  /** Best first; empty for a card that isn't known. */
  readonly matches: readonly Match[];
}

/** A photographed card as if it had been scanned, with some of what lies around it. */
export interface FlatCard {
  /** Both ways up: nothing in its outline tells them apart. */
  readonly hashes: readonly HashPair[];
  readonly jpeg: Blob;
  /** The same picture, small. */
  readonly thumb: Blob;
}

export interface DetectionWish extends MatchLimits {
  /** More than one: a page or a table of cards, all about equally large. */
  readonly maxCards: number;
  readonly minConfidence: number;
  /** The next picture of a film: cards are looked for where they were, and a name needs two pictures to agree. */
  readonly isLive: boolean;
}

/** A picture for the worker, which closes it. Only the given part is looked at, in pixels. */
export interface Picture {
  readonly image: VideoFrame | ImageBitmap;
  readonly area: Area;
}

export interface Area {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}
