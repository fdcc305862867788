/** How a spring moves; all motion of the app is told by these, as numbers that designers tune. */
export interface Spring {
  damping: number;
  stiffness: number;
  mass?: number;
  /** Stops at the target instead of swinging past it. */
  clamp?: boolean;
}

/** One sample for each frame, as fast as most screens draw. */
export const FRAME = 1000 / 60;

/** The part of the way below which a spring counts as at rest: the remainder can't be seen. */
const REST = 0.0005;
const LONGEST = 5000;

/** Where the spring is `seconds` after it was let go `distance` from its rest, with a speed of its own. */
function displacement({ damping, stiffness, mass = 1 }: Spring, distance: number, speed: number) {
  const pull = Math.sqrt(stiffness / mass);
  const decay = damping / (2 * mass);
  const push = speed + decay * distance;
  const swing = Math.sqrt(Math.abs(pull ** 2 - decay ** 2));
  if (swing < 1e-6) return (seconds: number) => Math.exp(-decay * seconds) * (distance + push * seconds);
  const [along, across] = decay < pull ? [Math.cos, Math.sin] : [Math.cosh, Math.sinh];
  return (seconds: number) =>
    Math.exp(-decay * seconds) *
    (distance * along(swing * seconds) + (push / swing) * across(swing * seconds));
}

/** The spring's way, one value a frame, the last of them `to`. The speed is in units a second. */
export function springPath(spring: Spring, from: number, to: number, speed = 0): number[] {
  const away = displacement(spring, from - to, speed);
  const reach = Math.max(Math.abs(from - to), Math.abs(speed) / Math.sqrt(spring.stiffness));
  const path = [from];
  let calm = 0;
  // Calm for a few frames, not one: a swinging spring passes its rest at full speed.
  for (let time = FRAME; calm < 4 && time < LONGEST; time += FRAME) {
    const left = away(time / 1000);
    if (spring.clamp && left * (from - to) <= 0 && path.length > 1) break;
    calm = Math.abs(left) <= reach * REST ? calm + 1 : 0;
    path.push(to + left);
  }
  path.push(to);
  return path;
}
