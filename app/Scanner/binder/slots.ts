/**
 * The pockets of a binder page, from picture to picture. A single picture is unsure: a card is named in one and not in
 * the next, outlines come and go. So each pocket keeps its name and its place for a moment, and one press takes them all
 * in reading order. States are values and are never changed.
 */
import type { Quad } from '@platform/vision';
import { centroid, mapCorners, polygonArea } from '@app/components/camera/corners';
import { BINDER_MAX_CARDS } from '@app/config/scannerSettings';
import type { MatchGroup } from '@app/lib/scanList';

/** A pocket keeps its card's name for so long. */
const BINDER_SLOT_HOLD_MS = 300;
/** How long a pocket's place is kept while its card isn't seen, and until a second picture doesn't show it. */
export const BINDER_POCKET_HOLD_MS = 500;
export const BINDER_COMMIT_COOLDOWN_MS = 300;
/** Two outlines whose areas differ more are not the same pocket. */
const POCKET_MIN_AREA_RATIO = 0.6;

/** The outlines and matches in one picture of the page. */
export interface BinderFrame {
  readonly polygons: readonly Quad[];
  /** For each outline the cards that it may be, best first; none where it has no match. */
  readonly cardIds?: readonly (readonly string[] | null | undefined)[];
  /** The tool's session with the camera in which the picture was taken. */
  readonly gen: number;
}

export interface BinderSlot {
  readonly polygon: Quad;
  readonly ids: readonly string[] | null;
  readonly matchedAt: number | null;
  readonly seenAt: number;
}

export interface BinderState {
  /** The slots of the latest picture in its order, then those that it doesn't show. */
  readonly slots: readonly BinderSlot[];
  readonly frameAt: number;
  readonly gen: number;
}

/** The cards that one press takes, in reading order. */
export interface BinderCommit {
  readonly groups: readonly MatchGroup[];
  /** The outlines of the groups, and of the pockets without a match. */
  readonly matched: readonly Quad[];
  readonly unmatched: readonly Quad[];
}

export const EMPTY_COMMIT: BinderCommit = { groups: [], matched: [], unmatched: [] };

type Vector = readonly [x: number, y: number];

const mean = (values: readonly number[]): number =>
  values.reduce((sum, value) => sum + value, 0) / values.length;

const ascending = (values: readonly number[]): number[] => values.toSorted((a, b) => a - b);

/** The median. Of an even number of values it is the smaller one in the middle. */
const lowerMedian = (values: readonly number[]): number =>
  ascending(values)[Math.floor((values.length - 1) / 2)]!;

function median(values: readonly number[]): number {
  const sorted = ascending(values);
  const half = sorted.length / 2;
  return mean(sorted.slice(Math.ceil(half) - 1, Math.floor(half) + 1));
}

const distance = ([ax, ay]: Vector, [bx, by]: Vector): number => Math.hypot(ax - bx, ay - by);

export function shortSide([a, b, c, d]: Quad): number {
  return Math.min(distance(a, b) + distance(c, d), distance(b, c) + distance(d, a)) / 2;
}

const areSimilar = (a: number, b: number): boolean =>
  Math.min(a, b) >= POCKET_MIN_AREA_RATIO * Math.max(a, b);

/** Between their middles; infinite when the two are not the same pocket. */
export function pocketDistance(a: Quad, b: Quad): number {
  if (!areSimilar(polygonArea(a), polygonArea(b))) return Infinity;
  const apart = distance(centroid(a), centroid(b));
  return apart < Math.min(shortSide(a), shortSide(b)) / 2 ? apart : Infinity;
}

export const pairsWith = (polygon: Quad, others: readonly Quad[]): boolean =>
  others.some((other) => pocketDistance(polygon, other) < Infinity);

/** Pairs up what is closest, each at most once. The result tells for each of the first its partner's place. */
export function pairPockets(first: readonly Quad[], second: readonly Quad[]): ReadonlyMap<number, number> {
  const candidates = first
    .flatMap((polygon, i) => second.map((other, j) => ({ i, j, apart: pocketDistance(polygon, other) })))
    .filter(({ apart }) => apart < Infinity)
    .sort((a, b) => a.apart - b.apart);
  const pairs = new Map<number, number>();
  const taken = new Set<number>();
  for (const { i, j } of candidates) {
    if (pairs.has(i) || taken.has(j)) continue;
    pairs.set(i, j);
    taken.add(j);
  }
  return pairs;
}

/** Glare and half a neighbouring page have other sizes than the pockets. What was matched stays, whatever its size. */
export function dropOddSizes(frame: BinderFrame): BinderFrame {
  const { polygons, cardIds } = frame;
  if (polygons.length < 3) return frame;
  const areas = polygons.map(polygonArea);
  const usual = lowerMedian(areas);
  const stays = polygons.map((_, at) => Boolean(cardIds?.[at]?.length) || areSimilar(areas[at]!, usual));
  if (stays.every(Boolean)) return frame;
  return {
    ...frame,
    polygons: polygons.filter((_, at) => stays[at]),
    ...(cardIds && { cardIds: cardIds.filter((_, at) => stays[at]) }),
  };
}

const moved = (polygon: Quad, [x, y]: Vector): Quad =>
  mapCorners(polygon, ([cornerX, cornerY]) => [cornerX + x, cornerY + y]);

/** Whether the latest picture showed the pocket. On a slow phone the next one may take longer than the times above. */
export const wasJustSeen = ({ seenAt }: BinderSlot, state: BinderState | null | undefined): boolean =>
  seenAt === state?.frameAt;

/** The match that a slot still has. */
const heldMatch = ({ ids, matchedAt }: BinderSlot, now: number): Pick<BinderSlot, 'ids' | 'matchedAt'> =>
  matchedAt !== null && now - matchedAt <= BINDER_SLOT_HOLD_MS
    ? { ids, matchedAt }
    : { ids: null, matchedAt: null };

export function updateBinder(before: BinderState | null, frame: BinderFrame, now: number): BinderState {
  const old = before?.slots ?? [];
  const { polygons } = frame;
  const pairs = pairPockets(
    polygons,
    old.map(({ polygon }) => polygon),
  );

  const seen = polygons.map((polygon, at): BinderSlot => {
    const ids = frame.cardIds?.[at];
    const partner = old[pairs.get(at) ?? -1];
    const match = ids?.length
      ? { ids, matchedAt: now }
      : partner
        ? heldMatch(partner, now)
        : { ids: null, matchedAt: null };
    return { polygon, ...match, seenAt: now };
  });

  // The page moves as a whole, and what isn't seen moves with it.
  const moves = [...pairs].map(([at, slot]) => {
    const [fromX, fromY] = centroid(old[slot]!.polygon);
    const [toX, toY] = centroid(polygons[at]!);
    return [toX - fromX, toY - fromY] as const;
  });
  const shift: Vector =
    moves.length > 0 ? [median(moves.map(([x]) => x)), median(moves.map(([, y]) => y))] : [0, 0];
  const paired = new Set(pairs.values());
  const held = old.flatMap((slot, at): BinderSlot[] => {
    if (paired.has(at)) return [];
    if (now - slot.seenAt > BINDER_POCKET_HOLD_MS && !wasJustSeen(slot, before)) return [];
    const polygon = moved(slot.polygon, shift);
    if (pairsWith(polygon, polygons)) return [];
    return [{ polygon, ...heldMatch(slot, now), seenAt: slot.seenAt }];
  });

  return {
    slots: [...seen, ...bestOf(held, Math.max(0, BINDER_MAX_CARDS - polygons.length))],
    frameAt: now,
    gen: frame.gen,
  };
}

/** Drops slots beyond the room: those with a match go last, and of the others those that were seen last. */
function bestOf(slots: readonly BinderSlot[], room: number): readonly BinderSlot[] {
  if (slots.length <= room) return slots;
  const worstFirst = slots.toSorted(
    (a, b) => Number(a.ids !== null) - Number(b.ids !== null) || a.seenAt - b.seenAt,
  );
  const gone = new Set(worstFirst.slice(0, slots.length - room));
  return slots.filter((slot) => !gone.has(slot));
}

/** The places of the outlines from the top row to the lowest, each from left to right, also of a tilted page. */
export function readingOrder(polygons: readonly Quad[]): number[] {
  if (polygons.length < 2) return [...polygons.keys()];
  const heights = polygons.map((polygon) => {
    const ys = polygon.map(([, y]) => y);
    return Math.max(...ys) - Math.min(...ys);
  });
  const tolerance = lowerMedian(heights) / 2;
  const middles = polygons.map(centroid);
  const rows: number[][] = [];
  for (const at of [...polygons.keys()].sort((a, b) => middles[a]![1] - middles[b]![1])) {
    const row = rows.at(-1);
    const rowY = row && mean(row.map((member) => middles[member]![1]));
    if (row && middles[at]![1] - rowY! <= tolerance) row.push(at);
    else rows.push([at]);
  }
  return rows.flatMap((row) => row.sort((a, b) => middles[a]![0] - middles[b]![0]));
}

export function commitBinder({ slots }: BinderState): BinderCommit {
  const ordered = readingOrder(slots.map(({ polygon }) => polygon)).map((at) => slots[at]!);
  const matched = ordered.filter(({ ids }) => ids !== null);
  return {
    groups: matched.map(({ ids }) => ids!.map((id) => ({ id }))),
    matched: matched.map(({ polygon }) => polygon),
    unmatched: ordered.filter(({ ids }) => ids === null).map(({ polygon }) => polygon),
  };
}
