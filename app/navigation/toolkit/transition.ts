/**
 * The transitions between screens. Only the upper screen moves, and both can be touched as soon as they are in place.
 */
import { motion } from '@platform/motion';

const TIMING = { duration: 260, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' };

export type Way = 'enter' | 'leave' | 'fade';

/** Outside the screen on the side where lines of text end, which is "forward" in every script. */
const beside = (element: HTMLElement) => `translateX(${element.matches(':dir(rtl)') ? -100 : 100}%)`;

/** Resolves once the screen has arrived, or can be taken away. */
export async function moveScreen(element: HTMLElement, way: Way, isModal: boolean): Promise<void> {
  if (motion.reduced) return;
  const away = { transform: isModal ? 'translateY(100%)' : beside(element) };
  // Without a first frame the movement begins where a finger has left the screen.
  const frames = { enter: [away, { transform: 'none' }], leave: [away], fade: [{ opacity: 0 }] }[way];
  const movement = element.animate(frames, { ...TIMING, fill: way === 'enter' ? 'none' : 'forwards' });
  // A screen that is taken away on its way is as good as gone.
  await movement.finished.catch(() => {});
}

/** Moves a screen back into place after a swipe that didn't go far enough. */
export async function settleScreen(element: HTMLElement): Promise<void> {
  const from = element.style.transform;
  element.style.transform = '';
  if (motion.reduced || !from) return;
  await element.animate([{ transform: from }, { transform: 'none' }], TIMING).finished.catch(() => {});
}
