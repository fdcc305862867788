import { motion } from '@platform/motion';
import { FRAME, springPath, type Spring } from './spring';

type Style = Record<string, string>;

interface Drawing {
  element: HTMLElement;
  style: (value: number) => Style;
  animation?: Animation;
}

/**
 * A number that elements are drawn by and that moves by springs. The browser plays each movement by itself: no script
 * runs and nothing renders on the way. A new movement begins where the last one is, with its speed.
 */
export interface SpringValue {
  /** Where it is now, in the middle of a movement too. */
  readonly value: number;
  /** Where it is, or is on its way to. */
  readonly target: number;
  /** Keeps the element's style at the value; returns a function that ends it, as refs want it. */
  draw(element: HTMLElement, style: (value: number) => Style): () => void;
  /** Puts it there at once, as while a finger drags. */
  set(value: number): void;
  /**
   * Moves it there, or puts it there at once for people who want less movement. The speed, in units a second, is a
   * finger's that let go; without one the movement keeps the speed it has. Resolves to false when another took over.
   */
  springTo(target: number, spring: Spring, speed?: number): Promise<boolean>;
}

export function springValue(initial: number): SpringValue {
  let target = initial;
  /** The movement under way, a value a frame; empty at rest. */
  let path: number[] = [];
  let began = 0;
  let ended: (arrived: boolean) => void = () => {};
  const drawings = new Set<Drawing>();

  /** Reads the time from the running animation, since a busy browser may have started it later than asked. */
  function elapsed(): number {
    const [first] = drawings;
    return Number(first?.animation?.currentTime ?? performance.now() - began);
  }

  function at(time: number): number {
    const position = Math.max(0, time / FRAME);
    const here = path[Math.floor(position)];
    const next = path[Math.floor(position) + 1];
    return here === undefined || next === undefined ? target : here + (next - here) * (position % 1);
  }

  function speedNow(): number {
    const time = Math.max(FRAME / 2, elapsed());
    return path.length === 0 ? 0 : ((at(time + FRAME / 2) - at(time - FRAME / 2)) * 1000) / FRAME;
  }

  function show(drawing: Drawing, since = 0) {
    const { element, style } = drawing;
    drawing.animation?.cancel();
    drawing.animation = undefined;
    Object.assign(element.style, style(target));
    if (path.length === 0) return;
    drawing.animation = element.animate(path.map(style), { duration: (path.length - 1) * FRAME });
    if (since > 0) drawing.animation.currentTime = since;
  }

  function end(arrived: boolean) {
    path = [];
    const tell = ended;
    ended = () => {};
    tell(arrived);
  }

  function set(value: number) {
    target = value;
    end(false);
    for (const drawing of drawings) show(drawing);
  }

  return {
    get value() {
      return at(elapsed());
    },
    get target() {
      return target;
    },
    draw(element, style) {
      const drawing: Drawing = { element, style };
      show(drawing, elapsed());
      drawings.add(drawing);
      return () => {
        drawings.delete(drawing);
        drawing.animation?.cancel();
      };
    },
    set,
    async springTo(to, spring, speed = speedNow()) {
      const from = at(elapsed());
      if (motion.reduced || (from === to && speed === 0)) {
        set(to);
        return true;
      }
      end(false);
      target = to;
      const way = springPath(spring, from, to, speed);
      path = way;
      began = performance.now();
      for (const drawing of drawings) show(drawing);
      const [first] = drawings;
      // An element that goes away on the way has nothing left to show.
      const played = first?.animation?.finished.catch(() => {}) ?? pause((way.length - 1) * FRAME);
      void played.then(() => path === way && end(true));
      return new Promise((resolve) => (ended = resolve));
    },
  };
}

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));
