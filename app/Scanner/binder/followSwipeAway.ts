import { followDrag } from '@platform/gestures';
import { springValue } from '@app/components/ui/motion';
import { TILE_SPRING } from './followSwipeUp';

/** The strip is hidden after a swipe over this share of its width, or after a shorter flick. */
const HIDE_SHARE = 0.35;
const FLICK_DISTANCE = 24;
/** Pixels a second. */
const FLICK = 800;

interface Swiped {
  panel: HTMLElement;
  /** Scrolls within the panel. Only a swipe that it has no use for, back from its start, moves the panel. */
  strip: HTMLElement;
  /** Tells which page the panel shows. It comes back if that has changed while it left. */
  page: () => unknown;
  onBegin: () => void;
  onGone: () => void;
}

/** Lets a finger push the whole strip off the screen, towards the end of the line. */
export function followSwipeAway({ panel, strip, page, onBegin, onGone }: Swiped): () => void {
  const place = springValue(0);
  const undraw = place.draw(panel, (x) => ({ transform: x === 0 ? 'none' : `translateX(${x}px)` }));
  const towardsEnd = getComputedStyle(panel).direction === 'rtl' ? -1 : 1;
  const noteScroll = () => void (strip.dataset.scrolled = String(Math.abs(strip.scrollLeft) > 1));
  noteScroll();
  strip.addEventListener('scroll', noteScroll, { passive: true });
  const stop = followDrag(panel, {
    axis: 'x',
    slop: 12,
    goes: ({ x }) => x * towardsEnd > 0 && strip.dataset.scrolled !== 'true',
    begin: onBegin,
    move: ({ x }) => place.set(x * towardsEnd > 0 ? x : 0),
    end({ x: speed }, isCancelled) {
      const way = place.value * towardsEnd;
      const isFlicked = way >= FLICK_DISTANCE && speed * towardsEnd >= FLICK;
      const goes = !isCancelled && (way >= HIDE_SHARE * panel.offsetWidth || isFlicked);
      const released = page();
      void place.springTo(goes ? innerWidth * towardsEnd : 0, TILE_SPRING, speed).then((isThere) => {
        if (!isThere || !goes) return;
        if (page() === released) onGone();
        else void place.springTo(0, TILE_SPRING);
      });
    },
  });
  return () => {
    stop();
    undraw();
    strip.removeEventListener('scroll', noteScroll);
  };
}
