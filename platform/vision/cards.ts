/** The cards that are found in a picture. All places are fractions of the picture's width and height. */

export type Point = readonly [x: number, y: number];
/** Four corners in order around the card, from its own upper left. */
export type Quad = readonly [Point, Point, Point, Point];

/** A card of the catalogue that looks like the one in the picture. */
export interface Match {
  readonly id: string;
  readonly name?: string;
}

/** How many bits two hashes of one card may differ by. */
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

/** A photographed card with its perspective corrected, including a margin around it. */
export interface FlatCard {
  /** A hash for each way up, since a card's outline doesn't tell which side is its top. */
  readonly hashes: readonly HashPair[];
  readonly jpeg: Blob;
  /** A thumbnail of the picture. */
  readonly thumb: Blob;
}

export interface DetectionWish extends MatchLimits {
  /** Above 1, the picture shows a page or table of cards of about the same size. */
  readonly maxCards: number;
  readonly minConfidence: number;
  /**
   * The picture is a frame of a video: cards are tracked from frame to frame, and two frames have to agree on a name.
   */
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
