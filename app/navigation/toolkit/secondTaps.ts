/**
 * Many people tap twice. What the second tap meets is the screen that the first one has just opened or brought back, so
 * it counts for nothing there. Keyboards and assistive technology press without a place, and are never held up.
 */
import type { MouseEvent } from 'react';

/** Nobody has read a new screen and found something on it by then. */
const AT_ONCE_MS = 350;
/** In pixels: a finger doesn't come down on quite the same spot. */
const NEAR = 40;

interface Tap {
  x: number;
  y: number;
  at: number;
  isBack: boolean;
}

let latest: Tap | undefined;
/** The one that the screen in front came by. */
let changing: Tap | undefined;

/** To be called when another screen has come to the front of a stack. */
export function noteScreenChange(): void {
  changing = latest;
}

function isSecond(tap: Tap): boolean {
  if (!changing || tap.at - changing.at > AT_ONCE_MS) return false;
  // Two steps back are two taps on one spot.
  if (changing.isBack && tap.isBack) return false;
  return Math.hypot(tap.x - changing.x, tap.y - changing.y) <= NEAR;
}

function take(event: MouseEvent) {
  const { clientX: x, clientY: y, timeStamp: at, target, nativeEvent } = event;
  const tap = { x, y, at, isBack: (target as Element).closest('[data-back]') !== null };
  const hasPlace = event.detail > 0;
  if (hasPlace && isSecond(tap)) {
    event.preventDefault();
    event.stopPropagation();
  } else if ((nativeEvent as PointerEvent).pointerType === 'touch') latest = tap;
}

/** For the element around all screens. A field would take the focus as the finger comes down. */
export const SECOND_TAPS = { onMouseDownCapture: take, onClickCapture: take };
