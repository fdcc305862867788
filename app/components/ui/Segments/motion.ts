import type { Spring } from '@app/components/ui/motion';

/** How a thumb slides to what was chosen. */
export const SEGMENT_SPRING: Spring = { damping: 30, stiffness: 380, clamp: true };

/** Of a segment that isn't chosen yet, while it is pressed. */
export const SEGMENT_PRESSED_OPACITY = 0.5;
