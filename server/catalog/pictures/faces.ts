/** The data that pictures are drawn from. Equal data give equal pictures on every machine. */
export interface SetFace {
  id: number;
  code: string;
  name: string;
  /** The number of the set's symbol. */
  symbol: number;
}

export interface CardFace {
  /** The number of the drawing; reprints have the same one. */
  illustration: number;
  /** 0 for the first print. Any other number gives a slightly different print of the same drawing. */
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
