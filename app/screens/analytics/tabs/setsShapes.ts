/** How high the card of sets was the last time, so that it keeps its height while it loads. */
export interface SetsShape {
  rows: number;
  seeAll: boolean;
  note: boolean;
}

export const setsShapes = new Map<string, SetsShape>();

/** To be called when another user signs in, who has other sets. */
export const resetSetsShapes = (): void => setsShapes.clear();
