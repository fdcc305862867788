import { useRef, type PointerEvent } from 'react';
import { settleScreen } from './transition';

/** Where a finger must begin, as far from the edge as a thumb is wide. */
const EDGE = 24;
/** Before this a finger may still be about to tap or to scroll. */
const DECIDED = 10;
/** Past this part of the screen, or flung at this many pixels a millisecond, the screen goes. */
const FAR = 0.35;
const FAST = 0.5;

interface Swipe {
  screen: HTMLElement;
  startX: number;
  startY: number;
  startTime: number;
  /** Along the line of reading. */
  way: number;
  isMoving: boolean;
}

interface Options {
  /** The screen in front, when there is one behind it. */
  findScreen: () => HTMLElement | undefined;
  /** The one behind will be seen. */
  onStart: () => void;
  /** False when the screen had a reason to stay. */
  goBack: () => boolean;
  onCancel: () => void;
}

/** A finger that comes in from the edge pulls the screen aside, and what is behind it comes back. */
export function useSwipeBack({ findScreen, onStart, goBack, onCancel }: Options) {
  const swipe = useRef<Swipe>(undefined);

  function end({ timeStamp }: PointerEvent, isLetGo: boolean) {
    const ended = swipe.current;
    swipe.current = undefined;
    if (!ended?.isMoving) return;
    const isFar = ended.way > ended.screen.clientWidth * FAR;
    const isWanted = isLetGo && (isFar || ended.way / (timeStamp - ended.startTime) > FAST);
    // A screen that goes leaves from where the finger left it.
    if (!isWanted || !goBack()) void settleScreen(ended.screen).then(onCancel);
  }

  return {
    onPointerDown(event: PointerEvent) {
      const { clientX, clientY, pointerType, isPrimary, timeStamp, currentTarget } = event;
      const box = currentTarget.getBoundingClientRect();
      const fromEdge = currentTarget.matches(':dir(rtl)') ? box.right - clientX : clientX - box.left;
      const screen = pointerType !== 'mouse' && isPrimary && fromEdge <= EDGE ? findScreen() : undefined;
      // Of stacks inside each other, the innermost that has something behind it goes back.
      if (screen) event.stopPropagation();
      swipe.current = screen && {
        screen,
        startX: clientX,
        startY: clientY,
        startTime: timeStamp,
        way: 0,
        isMoving: false,
      };
    },
    onPointerMove({ clientX, clientY, pointerId, currentTarget }: PointerEvent) {
      const current = swipe.current;
      if (!current) return;
      const sign = current.screen.matches(':dir(rtl)') ? -1 : 1;
      current.way = Math.max(0, (clientX - current.startX) * sign);
      if (!current.isMoving) {
        const upOrDown = Math.abs(clientY - current.startY);
        if (Math.max(current.way, upOrDown) < DECIDED) return;
        if (upOrDown > current.way) return void (swipe.current = undefined);
        current.isMoving = true;
        // What lies under the finger must not take the end of it for a tap.
        currentTarget.setPointerCapture(pointerId);
        onStart();
      }
      current.screen.style.transform = `translateX(${current.way * sign}px)`;
    },
    onPointerUp: (event: PointerEvent) => end(event, true),
    onPointerCancel: (event: PointerEvent) => end(event, false),
  };
}
