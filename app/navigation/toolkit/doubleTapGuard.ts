/**
 * Ignores the second tap of a double tap: it would hit the screen that the first one has just opened or brought back.
 * Keyboards and assistive technology press without coordinates, and are never ignored.
 */
import type { MouseEvent } from 'react';

/** Nobody can have read a new screen and aimed at something on it this soon. */
const AT_ONCE_MS = 350;
/** In pixels: a finger doesn't come down on quite the same spot. */
const NEAR = 40;

interface Tap {
  x: number;
  y: number;
  at: number;
  /** What was hit, if two taps on it are two steps: back and back again, or to a tab and into its search field. */
  control: string | undefined;
}

let latest: Tap | undefined;
/** The tap that opened the screen in front. */
let changing: Tap | undefined;

/** To be called when another screen has come to the front of a stack. */
export function noteScreenChange(): void {
  changing = latest;
}

function isSecond(tap: Tap): boolean {
  if (!changing || tap.at - changing.at > AT_ONCE_MS) return false;
  if (tap.control && tap.control === changing.control) return false;
  return Math.hypot(tap.x - changing.x, tap.y - changing.y) <= NEAR;
}

function take(event: MouseEvent) {
  const { clientX: x, clientY: y, timeStamp: at, target, nativeEvent } = event;
  const control = (target as Element).closest<HTMLElement>('[data-double-tap]')?.dataset.doubleTap;
  const tap: Tap = { x, y, at, control };
  const hasPlace = event.detail > 0;
  if (hasPlace && isSecond(tap)) {
    event.preventDefault();
    event.stopPropagation();
  } else if ((nativeEvent as PointerEvent).pointerType === 'touch') latest = tap;
}

/**
 * Handlers for the element around all screens. They also cover the press itself, since a field takes the focus as the
 * finger comes down.
 */
export const DOUBLE_TAP_GUARD = { onMouseDownCapture: take, onClickCapture: take };
