/** Leads the viewfinder's outline to the card that the scanner sees, and shows by its colour what came of it. */
import type { Quad } from '@platform/vision';
import { VIEWFINDER_COLOR, type ViewfinderController } from '@app/components/camera/Viewfinder';
import { BINDER_DETECTED_COLOR, BINDER_MATCHED_COLOR } from '@app/config/scannerSettings';
import type { TapResult } from '../pipeline/events';

/** Smaller movements of a corner are the hand's. */
const OUTLINE_DEAD_BAND = 1;
const OUTLINE_HIDE_DELAY_MS = 2000;
const OUTLINE_RESULT_HOLD_MS = 1000;
/** A single picture without a match changes no colour. */
const OUTLINE_MATCH_MISS_LIMIT = 2;
/** For this long after its reset the outline ignores detections, which may come from older pictures. */
const OUTLINE_FREEZE_MS = 500;

const RESULT_COLORS: Readonly<Record<TapResult['status'], string>> = {
  matched: BINDER_MATCHED_COLOR,
  nomatch: BINDER_DETECTED_COLOR,
  none: 'red',
};

export interface ScannerOutline {
  updatePolygons(polygons: readonly Quad[]): void;
  setMatchStatus(isMatched: boolean): void;
  showResult(result: TapResult): void;
  /** To be called when the scan mode changes. */
  clearMatchState(): void;
  resetToViewfinder(): void;
  /** The outlines of a binder page take its place. */
  setHidden(isHidden: boolean): void;
  /** The viewfinder belongs to the other tool from here on. */
  deactivate(): void;
}

export function createScannerOutline(
  viewfinder: Pick<ViewfinderController, 'follow' | 'goHome' | 'strokeColor'>,
  animates: () => boolean,
): ScannerOutline {
  let isActive = true;
  let frozenUntil = 0;
  let target: readonly number[] | undefined;
  let isHidden = false;
  let isMatched = false;
  let misses = 0;
  let result: TapResult['status'] | undefined;
  let hideTimer: ReturnType<typeof setTimeout> | undefined;
  let resultTimer: ReturnType<typeof setTimeout> | undefined;

  const listens = () => isActive && Date.now() >= frozenUntil;

  function colour() {
    if (!isActive) return;
    const live = target && (isMatched ? BINDER_MATCHED_COLOR : BINDER_DETECTED_COLOR);
    const shown = result ? RESULT_COLORS[result] : (live ?? VIEWFINDER_COLOR);
    viewfinder.strokeColor.set(isHidden ? 'transparent' : shown);
  }

  function follow(polygon: Quad, animate: boolean) {
    target = polygon.flat();
    viewfinder.follow(polygon, { animate });
  }

  function goHome() {
    clearTimeout(hideTimer);
    clearTimeout(resultTimer);
    hideTimer = resultTimer = target = result = undefined;
    isMatched = false;
    misses = 0;
    viewfinder.goHome({ animate: animates() });
    colour();
  }

  return {
    updatePolygons([polygon]) {
      if (!listens() || !polygon) return;
      const corners = polygon.flat();
      if (!target || corners.some((value, at) => Math.abs(value - target![at]!) > OUTLINE_DEAD_BAND))
        follow(polygon, animates());
      clearTimeout(hideTimer);
      hideTimer = setTimeout(goHome, OUTLINE_HIDE_DELAY_MS);
      colour();
    },

    setMatchStatus(matched) {
      if (!listens()) return;
      misses = matched ? 0 : misses + 1;
      if (matched) isMatched = true;
      else if (misses >= OUTLINE_MATCH_MISS_LIMIT) isMatched = false;
      colour();
    },

    showResult({ status, polygon, keepPosition }) {
      if (!listens()) return;
      clearTimeout(hideTimer);
      hideTimer = undefined;
      if (!keepPosition) {
        if (polygon) follow(polygon, false);
        else {
          target = undefined;
          viewfinder.goHome({ animate: animates() });
        }
      }
      result = status;
      colour();
      clearTimeout(resultTimer);
      resultTimer = setTimeout(() => {
        result = undefined;
        // With a card still in view, the outline stays on it.
        if (hideTimer) colour();
        else goHome();
      }, OUTLINE_RESULT_HOLD_MS);
    },

    clearMatchState() {
      if (!isActive) return;
      clearTimeout(resultTimer);
      result = undefined;
      isMatched = false;
      misses = 0;
      if (hideTimer) colour();
      else goHome();
    },

    resetToViewfinder() {
      isActive = true;
      frozenUntil = Date.now() + OUTLINE_FREEZE_MS;
      goHome();
    },

    setHidden(hidden) {
      isHidden = hidden;
      colour();
    },

    deactivate() {
      isActive = isHidden = isMatched = false;
      clearTimeout(hideTimer);
      clearTimeout(resultTimer);
      hideTimer = resultTimer = target = result = undefined;
    },
  };
}
