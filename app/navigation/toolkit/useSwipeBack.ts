import { useRef, type PointerEvent } from 'react';
import { settleScreen } from './transition';

/** How far from the edge a swipe may begin: the width of a thumb. */
const EDGE = 24;
/** The distance after which a finger no longer taps or scrolls, but swipes. */
const DECIDED = 10;
/**
 * A swipe goes back past this part of the screen's width, or when it ends faster than this, in pixels a millisecond.
 */
const FAR = 0.35;
const FAST = 0.5;

interface Swipe {
  screen: HTMLElement;
  startX: number;
  startY: number;
  startTime: number;
  /** The distance swiped, in the direction of reading. */
  way: number;
  isMoving: boolean;
}

interface Options {
  /** The screen in front, when there is one behind it. */
  findScreen: () => HTMLElement | undefined;
  /** Called when the swipe begins to uncover the screen behind. */
  onStart: () => void;
  /** Returns false when the screen refused to close. */
  goBack: () => boolean;
  onCancel: () => void;
}

/** Swiping in from the edge pulls the front screen aside and goes back to the one behind it. */
export function useSwipeBack({ findScreen, onStart, goBack, onCancel }: Options) {
  const swipe = useRef<Swipe>(undefined);

  function end({ timeStamp }: PointerEvent, isLetGo: boolean) {
    const ended = swipe.current;
    swipe.current = undefined;
    if (!ended?.isMoving) return;
    const isFar = ended.way > ended.screen.clientWidth * FAR;
    const isWanted = isLetGo && (isFar || ended.way / (timeStamp - ended.startTime) > FAST);
    // Going back, the screen's transition begins where the finger has left it.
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
        // Otherwise the element under the finger would take the end of the swipe for a tap.
        currentTarget.setPointerCapture(pointerId);
        onStart();
      }
      current.screen.style.transform = `translateX(${current.way * sign}px)`;
    },
    onPointerUp: (event: PointerEvent) => end(event, true),
    onPointerCancel: (event: PointerEvent) => end(event, false),
  };
}
