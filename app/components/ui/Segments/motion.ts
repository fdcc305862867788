import type { Spring } from '@app/components/ui/motion';

/** How a thumb slides to what was chosen. */
export const SEGMENT_SPRING: Spring = { damping: 30, stiffness: 380, clamp: true };

/** The opacity of a pressed segment that isn't chosen yet. */
export const SEGMENT_PRESSED_OPACITY = 0.5;
