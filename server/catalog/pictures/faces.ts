/** What is printed on a picture. Equal faces give equal pictures, on every machine. */
export interface SetFace {
  id: number;
  code: string;
  name: string;
  /** One mark, one number. */
  symbol: number;
}

export interface CardFace {
  /** One drawing, one number: reprints bear the same. */
  illustration: number;
  /** Which reprint of the drawing: a slightly different print of it. */
  variation: number;
  name: string;
  kind: 'pokemon' | 'trainer' | 'energy';
  types: string[];
  stage?: string;
  hp?: number;
  number?: string;
  rarity?: string;
  artist?: string;
  set: SetFace;
}

export interface SealedFace {
  id: number;
  name: string;
  /** The sealed product's kind as the catalogue codes it, such as `booster_box`. */
  kind: string;
  set: SetFace;
}
