import { motion } from '@platform/motion';

const SCALES = [0.3, 1.05, 0.9, 1];

/** Draws the eye to a symbol that has just changed. */
export function bounceIn(element: Element | null): void {
  if (motion.reduced) return;
  const frames = SCALES.map((scale, step) => ({ scale: String(scale), opacity: step === 0 ? 0 : 1 }));
  element?.animate(frames, { duration: 800, easing: 'ease-out' });
}
