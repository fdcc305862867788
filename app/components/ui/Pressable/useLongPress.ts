import { useRef, type HTMLAttributes } from 'react';

const LONG_PRESS_MS = 450;
/** A finger that moves farther scrolls. */
const SLOP = 10;
/** How long after a finger has left its tap may still arrive. */
const LATE_TAP_MS = 400;

type Handlers = Pick<
  HTMLAttributes<HTMLElement>,
  | 'onClickCapture'
  | 'onContextMenu'
  | 'onPointerCancel'
  | 'onPointerDown'
  | 'onPointerLeave'
  | 'onPointerMove'
  | 'onPointerUp'
>;

const NONE: Handlers = {};

interface Touch {
  x: number;
  y: number;
  target: EventTarget;
  timer: ReturnType<typeof setTimeout>;
}

/** The action may take its button away, and the finger would tap whatever has come to lie under it. */
function leaveWithoutTap(target: EventTarget) {
  const touching = new AbortController();
  const leave = (event: Event) => {
    if (event.cancelable) event.preventDefault();
    touching.abort();
  };
  for (const type of ['touchend', 'touchcancel'])
    target.addEventListener(type, leave, { signal: touching.signal });
}

/**
 * A second action of a button, for fingers that rest on it, for the mouse's other button, and for the menu key, which
 * is also what screen readers press. A touch that was long is no tap any more.
 */
export function useLongPress(onLongPress: (() => void) | undefined): Handlers {
  const touch = useRef<Touch>(undefined);
  /** The end of the time in which a tap belongs to the long press before it. */
  const noTapBefore = useRef(0);
  if (!onLongPress) return NONE;

  const forget = () => {
    clearTimeout(touch.current?.timer);
    touch.current = undefined;
  };
  const fireOnTouch = () => {
    leaveWithoutTap(touch.current!.target);
    forget();
    noTapBefore.current = Infinity;
    onLongPress();
  };
  const release = () => {
    forget();
    if (noTapBefore.current === Infinity) noTapBefore.current = performance.now() + LATE_TAP_MS;
  };

  return {
    onPointerDown({ clientX: x, clientY: y, pointerType, target }) {
      forget();
      noTapBefore.current = 0;
      if (pointerType !== 'mouse')
        touch.current = { x, y, target, timer: setTimeout(fireOnTouch, LONG_PRESS_MS) };
    },
    onPointerMove({ clientX, clientY }) {
      const { x, y } = touch.current ?? { x: clientX, y: clientY };
      if (Math.hypot(clientX - x, clientY - y) > SLOP) forget();
    },
    onPointerUp: release,
    onPointerCancel: release,
    onPointerLeave: release,
    onContextMenu(event) {
      event.preventDefault();
      const { pointerType } = event.nativeEvent as Partial<globalThis.PointerEvent>;
      const isFollowing = performance.now() < noTapBefore.current;
      if (touch.current) fireOnTouch();
      // Browsers that know long presses themselves ask for a menu during one, or at its end.
      else if (noTapBefore.current !== Infinity && !(pointerType === 'touch' && isFollowing)) onLongPress();
    },
    onClickCapture(event) {
      // Clicks by keys and screen readers have no detail, and never follow a long press.
      if (event.detail === 0 || performance.now() >= noTapBefore.current) return;
      event.preventDefault();
      event.stopPropagation();
    },
  };
}
