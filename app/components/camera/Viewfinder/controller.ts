/**
 * The one outline over the camera. It rests as a frame and follows a card's four corners; whichever tool has the camera
 * drives it. It moves many times a second, so nothing renders: the drawing follows the numbers.
 */
import { motion } from '@platform/motion';
import type { Quad } from '@platform/vision';
import type { Spring } from '@app/components/ui/motion';
import { liveValue, type LiveValue } from '@app/utils/liveValue';
import type { Home, Rect } from './homes';

export const VIEWFINDER_COLOR = 'rgba(255, 255, 255, 0.9)';
export const VIEWFINDER_STROKE = 3;
export const VIEWFINDER_SPRING: Spring = { damping: 28, stiffness: 320, clamp: true };

interface Glide {
  /** Whether the outline moves there instead of jumping. */
  animate: boolean;
}

export interface ViewfinderController {
  readonly strokeColor: LiveValue<string>;
  /** From 0 to 1: how much of the frame within the frame is drawn, between which a card's edge belongs. */
  readonly innerEdge: LiveValue<number>;
  /** The shape at this moment of an animation. */
  readonly shape: Pick<LiveValue<Shape>, 'value' | 'watch'>;
  setHome(rect: Rect, radius: number, options: Glide & { moveCorners: boolean }): void;
  /** Leads the corners to these points of the camera's view. */
  follow(corners: Quad, options: Glide): void;
  goHome(options: Glide): void;
  /** The other tool gets the camera: the outline waits where it is until its own frame is ready. */
  beginMorph(rect: Rect, radius: number): void;
  /** The scanner's frame is shape 0, the centering tool's 1. */
  endMorph(animate: boolean, shape: 0 | 1): void;
  isMorphHeld(): boolean;
}

interface Shape {
  readonly corners: Quad;
  readonly radius: number;
}

const cornersOf = ({ x, y, width, height }: Rect): number[] => [
  ...[x, y, x + width, y],
  ...[x + width, y + height, x, y + height],
];

const shapeOf = ([x0, y0, x1, y1, x2, y2, x3, y3, radius]: number[]): Shape => ({
  corners: [
    [x0!, y0!],
    [x1!, y1!],
    [x2!, y2!],
    [x3!, y3!],
  ],
  radius: radius!,
});

/** Half a pixel can't be seen. */
const REST = 0.5;

export function createViewfinder(first: Home): ViewfinderController {
  let home = first;
  let isHeld = false;
  let now = [...cornersOf(first.rect), first.radius];
  let target = now;
  let speeds = now.map(() => 0);
  const shape = liveValue(shapeOf(now));
  let playing: number | undefined;
  let last = 0;

  function step(time: number) {
    playing = undefined;
    const { damping, stiffness } = VIEWFINDER_SPRING;
    // A page that was busy must not fling the corners beyond the card.
    const seconds = Math.min(0.032, (time - last) / 1000);
    last = time;
    const parts = 4;
    for (let part = 0; part < parts; part++) {
      speeds = speeds.map(
        (speed, at) => speed + ((target[at]! - now[at]!) * stiffness - speed * damping) * (seconds / parts),
      );
      now = now.map((value, at) => value + speeds[at]! * (seconds / parts));
    }
    if (now.every((value, at) => Math.abs(value - target[at]!) < REST && Math.abs(speeds[at]!) < 20)) jump();
    else {
      shape.set(shapeOf(now));
      playing = requestAnimationFrame(step);
    }
  }

  function jump() {
    now = target;
    speeds = now.map(() => 0);
    shape.set(shapeOf(now));
  }

  function moveTo(next: number[], animate: boolean) {
    target = next;
    if (!animate || motion.reduced) {
      if (playing !== undefined) cancelAnimationFrame(playing);
      playing = undefined;
      jump();
    } else if (playing === undefined) {
      last = performance.now();
      playing = requestAnimationFrame(step);
    }
  }

  const goHome = ({ animate }: Glide) => {
    moveTo([...cornersOf(home.rect), home.radius], animate);
  };

  const innerEdge = liveValue(0);

  return {
    strokeColor: liveValue(VIEWFINDER_COLOR),
    innerEdge,
    shape,
    goHome,
    isMorphHeld: () => isHeld,
    setHome(rect, radius, { animate, moveCorners }) {
      home = { rect, radius };
      if (moveCorners && !isHeld) goHome({ animate });
    },
    follow(corners, { animate }) {
      const width = Math.hypot(corners[1][0] - corners[0][0], corners[1][1] - corners[0][1]);
      moveTo([...corners.flat(), (width * home.radius) / home.rect.width], animate);
    },
    beginMorph(rect, radius) {
      home = { rect, radius };
      isHeld = true;
    },
    endMorph(animate, toShape) {
      isHeld = false;
      innerEdge.set(toShape);
      goHome({ animate });
    },
  };
}
