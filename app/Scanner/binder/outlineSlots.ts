/**
 * The outlines that are drawn around a page's pockets. Each pocket keeps its outline from picture to picture; it moves at
 * once and changes its shape slowly, so that it doesn't tremble.
 */
import type { Quad } from '@platform/vision';
import { centroid, mapCorners } from '@app/components/camera/corners';
import { BINDER_MAX_CARDS } from '@app/config/scannerSettings';
import { BINDER_POCKET_HOLD_MS, pairPockets } from './slots';

export const OUTLINE_SLOTS = 2 * BINDER_MAX_CARDS;

/** How much of a new shape shows at once. */
const OUTLINE_SHAPE_ALPHA = 0.25;

export interface LiveOutline {
  readonly polygon: Quad;
  readonly matched: boolean;
  readonly seenAt: number;
}

export interface OutlineSlot extends LiveOutline {
  /** The latest picture doesn't show it. */
  readonly missing: boolean;
}

/** Always of the same length; a place without an outline is free. */
export type OutlineTable = readonly (OutlineSlot | undefined)[];

export const emptyOutlineSlots = (): OutlineTable => Array.from({ length: OUTLINE_SLOTS }, () => undefined);

const rotated = (corners: Quad, by: number): Quad => mapCorners(corners, (_, at) => corners[(at + by) % 4]!);

/** The same outline, beginning at the corner that fits the earlier one best. */
export function alignCorners(before: Quad, corners: Quad): Quad {
  const cost = (candidate: Quad) =>
    candidate.reduce((sum, [x, y], at) => sum + (x - before[at]![0]) ** 2 + (y - before[at]![1]) ** 2, 0);
  return [0, 1, 2, 3]
    .map((by) => rotated(corners, by))
    .reduce((best, candidate) => (cost(candidate) < cost(best) ? candidate : best));
}

export function smoothOutline(before: Quad, next: Quad): Quad {
  const aligned = alignCorners(before, next);
  const [fromX, fromY] = centroid(before);
  const [toX, toY] = centroid(aligned);
  return mapCorners(aligned, ([x, y], at) => {
    const [oldX, oldY] = before[at]!;
    return [
      toX + OUTLINE_SHAPE_ALPHA * (x - toX) + (1 - OUTLINE_SHAPE_ALPHA) * (oldX - fromX),
      toY + OUTLINE_SHAPE_ALPHA * (y - toY) + (1 - OUTLINE_SHAPE_ALPHA) * (oldY - fromY),
    ];
  });
}

/** The table with the outlines of a new picture, and the places that have another pocket than before. */
export function stepOutlineSlots(
  before: OutlineTable,
  live: readonly LiveOutline[],
  now: number,
): { slots: OutlineTable; snapped: ReadonlySet<number> } {
  const taken = before.flatMap((slot, at) => (slot ? [{ slot, at }] : []));
  const pairs = pairPockets(
    live.map(({ polygon }) => polygon),
    taken.map(({ slot }) => slot.polygon),
  );
  const paired = new Map([...pairs].map(([outline, nth]) => [outline, taken[nth]!.at]));
  const kept = new Set(paired.values());
  const slots = before.map((slot, at) =>
    !slot || kept.has(at)
      ? slot
      : now - slot.seenAt <= BINDER_POCKET_HOLD_MS
        ? { ...slot, missing: true }
        : undefined,
  );

  const snapped = new Set<number>();
  live.forEach((outline, nth) => {
    const at = paired.get(nth) ?? freePlace(slots);
    if (at === undefined) return;
    const old = paired.has(nth) ? slots[at] : undefined;
    if (!old) snapped.add(at);
    slots[at] = {
      ...outline,
      polygon: old ? smoothOutline(old.polygon, outline.polygon) : outline.polygon,
      missing: outline.seenAt < now,
    };
  });
  return { slots, snapped };
}

/** An empty place, or that of the pocket that hasn't been seen for the longest time. */
function freePlace(slots: OutlineTable): number | undefined {
  const empty = slots.findIndex((slot) => !slot);
  if (empty >= 0) return empty;
  const missing = slots.flatMap((slot, at) => (slot?.missing ? [{ at, seenAt: slot.seenAt }] : []));
  return missing.sort((a, b) => a.seenAt - b.seenAt)[0]?.at;
}

const expiresAt = ({ seenAt }: OutlineSlot): number => seenAt + BINDER_POCKET_HOLD_MS + 1;

export const pruneOutlineSlots = (slots: OutlineTable, now: number): OutlineTable =>
  slots.map((slot) => (slot?.missing && expiresAt(slot) <= now ? undefined : slot));

/** When the next outline has to go; infinite when none is missing. */
export const nextOutlinePruneAt = (slots: OutlineTable): number =>
  Math.min(...slots.map((slot) => (slot?.missing ? expiresAt(slot) : Infinity)));
