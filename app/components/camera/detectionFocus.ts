/**
 * Keeps the camera sharp on the card: on the largest one in view, or where the user has tapped. What stays blurred is
 * asked for again, and once no card is left, the camera focuses by itself as before.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import type { Point, Quad } from '@platform/vision';
import type { CameraHost, FocusKind } from './CameraHostContext';
import { centroid, polygonArea } from './corners';

/** The focus moves only when its point has left the middle of every card. */
const MIDDLE = 0.7;
const MOVES_APART_MS = 300;
const BLUR_MS = 1000;
const LOST_MS = 1000;
const MOST_FAILURES = 3;

type Camera = Pick<CameraHost, 'focusCamera' | 'resetCameraFocus' | 'cameraLayout' | 'cameraStartedRef'>;

/** Whether the point lies in the outline, or in the same shape made smaller around its centre. */
function isInside(outline: Quad, [x, y]: Point, scale = 1): boolean {
  const [middleX, middleY] = centroid(outline);
  const [px, py] = [middleX + (x - middleX) / scale, middleY + (y - middleY) / scale];
  return outline.reduce((inside, [ax, ay], at) => {
    const [bx, by] = outline[(at + 1) % 4]!;
    const crosses = ay > py !== by > py && px < ax + ((py - ay) / (by - ay)) * (bx - ax);
    return crosses ? !inside : inside;
  }, false);
}

export interface DetectionFocus {
  /** The outlines of one frame, in the camera view's pixels. */
  observe(outlines: readonly Quad[], isBlurred?: boolean): void;
  tap(point: { x: number; y: number }): void;
  /** Forgets all, and gives the focus back to the camera. */
  clear(): void;
  setCamera(camera: Camera): void;
  dispose(): void;
}

export function createDetectionFocus(first: Camera): DetectionFocus {
  let camera = first;
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** The number of the last request: answers to earlier ones are stale. */
  let request = 0;

  let outlines: readonly Quad[] = [];
  /** The point on a card that the camera was told to focus on, or else the one that the user has tapped. */
  let point: Point | undefined;
  let tapped: Point | undefined;
  let movedAt = -Infinity;
  let missingSince: number | undefined;
  let recheckAt: number | undefined;
  let blurredSince: number | undefined;
  let failures = 0;
  /** The camera doesn't focus by itself now. */
  let isLed = false;

  const isReady = () => camera.cameraStartedRef.current && camera.cameraLayout.value.width > 0;

  function forgetCard() {
    outlines = [];
    point = tapped = missingSince = recheckAt = blurredSince = undefined;
  }

  function ask([x, y]: Point, kind: FocusKind): boolean {
    const { width, height } = camera.cameraLayout.value;
    const inView = { x: Math.min(Math.max(x, 0), width), y: Math.min(Math.max(y, 0), height) };
    const own = request + 1;
    const isAsked = camera.focusCamera(inView, kind, (isSharp) => {
      if (own === request) settle(isSharp);
    });
    if (isAsked) request = own;
    return isAsked;
  }

  function settle(isSharp: boolean) {
    failures = isSharp ? 0 : failures + 1;
    if (!isSharp) {
      point = tapped = blurredSince = undefined;
      const triesAgain = outlines.length > 0 && missingSince === undefined && failures < MOST_FAILURES;
      recheckAt = triesAgain ? Date.now() + MOVES_APART_MS : undefined;
    }
    schedule();
  }

  function followCard(now: number) {
    recheckAt = undefined;
    if (point && outlines.some((outline) => isInside(outline, point!, MIDDLE))) return;
    if (now - movedAt < MOVES_APART_MS) {
      recheckAt = movedAt + MOVES_APART_MS;
      return;
    }
    const largest = outlines.reduce((best, outline) =>
      polygonArea(outline) > polygonArea(best) ? outline : best,
    );
    const target = centroid(largest);
    if (!ask(target, 'auto')) return;
    point = target;
    movedAt = now;
    isLed = true;
    blurredSince = undefined;
  }

  function tick() {
    const now = Date.now();
    if (missingSince !== undefined) {
      if (now - missingSince >= LOST_MS) {
        forgetCard();
        giveBack();
      }
    } else if (recheckAt !== undefined && now >= recheckAt) {
      recheckAt = undefined;
      if (!tapped) followCard(now);
    } else if (blurredSince !== undefined && now - blurredSince >= BLUR_MS) {
      blurredSince = now;
      const target = tapped ?? point;
      if (target && isReady()) ask(target, 'refocus');
    }
    schedule();
  }

  function giveBack() {
    if (isLed) camera.resetCameraFocus();
    isLed = false;
  }

  function schedule() {
    clearTimeout(timer);
    const due =
      missingSince === undefined
        ? Math.min(recheckAt ?? Infinity, (blurredSince ?? Infinity) + BLUR_MS)
        : missingSince + LOST_MS;
    if (due < Infinity) timer = setTimeout(tick, Math.max(0, due - Date.now()));
  }

  return {
    observe(seen, isBlurred = false) {
      if (!isReady()) return;
      const now = Date.now();
      if (seen.length === 0) {
        if (outlines.length > 0) missingSince ??= now;
        recheckAt = blurredSince = undefined;
      } else {
        outlines = seen;
        missingSince = undefined;
        blurredSince = isBlurred ? (blurredSince ?? now) : undefined;
        const staysOnTap = tapped && seen.some((outline) => isInside(outline, tapped!, MIDDLE));
        if (staysOnTap) recheckAt = undefined;
        else {
          tapped = undefined;
          followCard(now);
        }
      }
      schedule();
    },

    tap({ x, y }) {
      const isMissing = missingSince !== undefined;
      const isOnCard = outlines.some((outline) => isInside(outline, [x, y]));
      // Beside the card that is followed, a finger has slipped.
      if (!isReady() || (outlines.length > 0 && !isMissing && !isOnCard) || !ask([x, y], 'tap')) return;
      if (isMissing) forgetCard();
      tapped = [x, y];
      point = recheckAt = blurredSince = undefined;
      isLed = true;
      schedule();
    },

    clear() {
      clearTimeout(timer);
      request++;
      forgetCard();
      movedAt = -Infinity;
      failures = 0;
      giveBack();
    },

    setCamera(next) {
      camera = next;
    },

    dispose: () => clearTimeout(timer),
  };
}

export function useDetectionFocus(camera: Camera): DetectionFocus {
  const [focus] = useState(() => createDetectionFocus(camera));
  useLayoutEffect(() => focus.setCamera(camera));
  useEffect(() => focus.dispose, [focus]);
  return focus;
}
