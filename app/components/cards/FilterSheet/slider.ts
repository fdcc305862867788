/** The moves of a slider with two thumbs, as places of stops: the low thumb always stays below the high one. */

export type End = 'lo' | 'hi';
export type Stops = Readonly<Record<End, number>>;

/** Half of a thumb's touch area. What is tapped within it is the thumb itself. */
const REACH = 22;
const THUMB = 24;

/** Moves a thumb to the place, or as near to it as the other thumb allows. */
export function moveEnd(stops: Stops, end: End, place: number, last: number): Stops {
  const [lowest, highest] = end === 'lo' ? [0, stops.hi - 1] : [stops.lo + 1, last];
  return { ...stops, [end]: Math.max(lowest, Math.min(highest, place)) };
}

/** A tap on the track brings the nearer thumb there. */
export function tapTrack(stops: Stops, x: number, length: number, last: number): Stops {
  if (length === 0 || last === 0) return stops;
  const step = length / last;
  const position = Math.max(0, Math.min(length, x));
  const away = (end: End) => Math.abs(stops[end] * step - position);
  const nearer = away('lo') <= away('hi') ? 'lo' : 'hi';
  return away(nearer) < REACH ? stops : moveEnd(stops, nearer, Math.round(position / step), last);
}

/** Where one thumb covers the other, the way that the finger goes tells which of them it means. */
export function drivenEnd(stops: Stops, touched: End, way: number, length: number, last: number): End {
  const isCovered = (stops.hi - stops.lo) * (length / last) < THUMB;
  if (!isCovered) return touched;
  return way < 0 ? 'lo' : 'hi';
}
