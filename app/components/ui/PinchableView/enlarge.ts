/** Two fingers enlarge what an element holds. Only its style changes; nothing renders. */
import { followPinch, type Pinch, type Point } from '@platform/gestures';
import { motion } from '@platform/motion';
import { windowSize } from '@platform/windowSize';

/** How far the content's middle is from where it belongs, and how large it is. */
interface Place extends Point {
  scale: number;
}

const REST: Place = { x: 0, y: 0, scale: 1 };
const CLOSEST = 5;
/** A smaller zoom counts as accidental. */
const ENLARGED = 1.05;
const GLIDE = 'transform 240ms cubic-bezier(0.2, 0.9, 0.3, 1)';

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);

export interface Enlarging {
  /** Puts the content back. */
  rest(): void;
  stop(): void;
}

/** The content stays enlarged, and can then be moved by one finger, or goes back when the fingers leave. */
export function enlarge(frame: HTMLElement, content: HTMLElement, stays: boolean): Enlarging {
  let place = REST;

  function show(next: Place, glides = false) {
    place = next;
    const { x, y, scale } = next;
    content.style.transition = glides && !motion.reduced ? GLIDE : 'none';
    content.style.transform = scale === 1 ? 'none' : `translate(${x}px, ${y}px) scale(${scale})`;
    frame.toggleAttribute('data-enlarged', scale > 1);
  }

  /** The nearest place at which the content still fills the screen, or stands in its middle. */
  function inSight({ x, y, scale }: Place): Place {
    const { width, height } = windowSize.current;
    const across = Math.max(0, (frame.offsetWidth * scale - width) / 2);
    const along = Math.max(0, (frame.offsetHeight * scale - height) / 2);
    return { x: clamp(x, -across, across), y: clamp(y, -along, along), scale };
  }

  function zoomed(start: Place, { from, to, zoom }: Pinch): Place {
    const scale = clamp(start.scale * zoom, 1, CLOSEST);
    const grown = scale / start.scale;
    return { x: to.x - (from.x - start.x) * grown, y: to.y - (from.y - start.y) * grown, scale };
  }

  const stop = followPinch(frame, {
    wheel: stays,
    begin(fingers) {
      if (fingers < 2 && !(stays && place.scale > 1)) return undefined;
      const start = place;
      return (pinch) => show(zoomed(start, pinch));
    },
    end: () => show(stays && place.scale > ENLARGED ? inSight(place) : REST, true),
  });
  return { rest: () => show(REST, true), stop };
}
