import { motion } from '@platform/motion';
import { springPath } from '@app/components/ui/motion';
import type { LiveValue } from '@app/utils/liveValue';

const SPRING = { damping: 26, stiffness: 260, clamp: true };

/** Animates the value until something else changes it. Returns a function that stops the animation. */
export function glide(value: LiveValue<number>, to: number, onEnd: () => void): () => void {
  const path = motion.reduced ? [to] : springPath(SPRING, value.value, to).slice(1);
  let next = 0;
  let last = value.value;
  let request: number;
  const end = () => {
    cancelAnimationFrame(request);
    onEnd();
  };
  const step = () => {
    // A pinch during the animation ends it.
    if (value.value !== last || next >= path.length) return end();
    last = path[next++]!;
    // The end is told before the last step, since watchers of that step already show the final value.
    if (next === path.length) onEnd();
    value.set(last);
    request = requestAnimationFrame(step);
  };
  request = requestAnimationFrame(step);
  return end;
}
