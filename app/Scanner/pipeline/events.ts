/** The events that the camera's pictures cause, and how each scan mode handles them. */
import type { Quad } from '@platform/vision';
import { mapCorners } from '@app/components/camera/corners';
import { SCANNER_MODE } from '@app/config/scannerSettings';
import type { MatchGroup } from '@app/lib/scanList';
import {
  dropOddSizes,
  updateBinder,
  wasJustSeen,
  type BinderCommit,
  type BinderSlot,
  type BinderState,
} from '../binder/slots';

/** The result of one picture, if it shows a card or no longer does. Outlines lie in the camera view's own pixels. */
export interface DetectionEvent {
  /** The scanner's time with the camera in which the picture was taken. */
  readonly gen: number;
  readonly polygons?: readonly Quad[];
  /** The cards that earlier pictures showed are no longer in view. */
  readonly lost?: boolean;
  /** A card was named, and no press of the shutter waits for it. */
  readonly matched: boolean;
  /** Cards that go into the list at once. */
  readonly matchGroups?: readonly MatchGroup[];
  /** The match that a press of the shutter would take. */
  readonly held?: { readonly groups: readonly MatchGroup[]; readonly polygon: Quad };
  readonly tap?: TapResult;
  /** For each outline of a binder page the cards that it may be, best first. */
  readonly cardIds?: readonly (readonly string[])[];
}

/** The result of a press of the shutter. */
export interface TapResult {
  /** "nomatch": a card was there, but nobody knows it. */
  readonly status: 'matched' | 'nomatch' | 'none';
  readonly polygon?: Quad;
  readonly matchGroups?: readonly MatchGroup[];
  /** Leaves the outline where it is, since it surrounds the card already. */
  readonly keepPosition?: boolean;
}

/** The latest card that a press of the shutter may take at once. */
export interface HeldMatch {
  readonly groups: readonly MatchGroup[];
  readonly polygon: Quad;
  readonly at: number;
  readonly gen: number;
}

export interface ScannerCallbacks {
  processDetectionMatches(
    groups: readonly MatchGroup[],
    dedupe: boolean,
    gen?: number,
    options?: { photo?: boolean },
  ): void;
  updateCanvasPolygons(polygons: readonly Quad[]): void;
  onDetectionsLost(): void;
  updateCanvasMatchStatus(matched: boolean): void;
  /** Returns false when the result came too late to be used. */
  onTapResult(result: TapResult, gen: number): boolean;
  updateBinderOutlines(slots: readonly { polygon: Quad; matched: boolean; seenAt: number }[]): void;
  onBinderResult(commit: BinderCommit, gen: number, info: { nothing: boolean }): boolean;
  /** A key of a text, or a failure in words that aren't for the user. */
  showToastOnJS(message: string): void;
  recordErrorOnceOnJS(error: unknown): void;
  setLoadingJS(isLoading: boolean): void;
  triggerShutterFlash(): void;
}

/** The state that is kept from picture to picture for the shutter. */
export interface Kept {
  held?: HeldMatch;
  binder?: BinderState;
}

export function applyDetectionEvent(
  event: DetectionEvent,
  callbacks: ScannerCallbacks,
  kept: Kept,
  mode: number,
  now: number,
): void {
  if (mode === SCANNER_MODE.binder) return applyToPage(event, callbacks, kept, now);
  const { polygons, lost, matched, matchGroups, held, tap, gen } = event;
  kept.binder = undefined;
  if (polygons) {
    callbacks.updateCanvasPolygons(polygons);
    callbacks.updateCanvasMatchStatus(matched);
  }
  if (lost) callbacks.onDetectionsLost();
  if (mode === SCANNER_MODE.auto && matchGroups?.length)
    callbacks.processDetectionMatches(matchGroups, true, gen);
  if (mode !== SCANNER_MODE.tap) kept.held = undefined;
  else if (held) kept.held = { ...held, at: now, gen };
  // An event that only answers a press says nothing of the card in view.
  else if (lost || polygons) kept.held = undefined;
  if (tap) callbacks.onTapResult(tap, gen);
}

function applyToPage(
  { polygons, lost, cardIds, gen }: DetectionEvent,
  callbacks: ScannerCallbacks,
  kept: Kept,
  now: number,
) {
  kept.held = undefined;
  if (polygons) callbacks.updateCanvasPolygons(polygons);
  if (lost) callbacks.onDetectionsLost();
  if (!polygons && !lost) return;
  if (!polygons && !kept.binder) return callbacks.updateBinderOutlines([]);
  const frame = dropOddSizes({ polygons: polygons ?? [], cardIds, gen });
  const before = kept.binder;
  kept.binder = updateBinder(before ?? null, frame, now);
  // A pocket that only this picture lacks stays outlined until the next one has been processed.
  const outlineOf = (slot: BinderSlot) => ({
    polygon: slot.polygon,
    matched: slot.ids !== null,
    seenAt: wasJustSeen(slot, before) ? now : slot.seenAt,
  });
  callbacks.updateBinderOutlines(kept.binder.slots.map(outlineOf));
}

/** From shares of the camera's view to its pixels. */
export const inView = (corners: Quad, { width, height }: { width: number; height: number }): Quad =>
  mapCorners(corners, ([x, y]) => [x * width, y * height]);
