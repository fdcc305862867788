/** Where the hint's ring and bubble stand. */
import type { AnchorRectangle } from '@app/lib/onboarding/regionHint';

const RING_PAD = 6;
const BUBBLE_MAX_WIDTH = 300;
const ARROW_SIZE = 14;
/** The arrow keeps clear of the round corners. */
const ARROW_MARGIN = 12 + ARROW_SIZE / 2;
const MARGIN = 16;

export function regionHintLayout(
  { x, y, width, height }: AnchorRectangle,
  windowWidth: number,
  insets = { left: 0, right: 0 },
) {
  const center = x + width / 2;
  // The ring stays whole on the screen, also around a button at its edge.
  const room = 2 * Math.min(center - insets.left, windowWidth - insets.right - center);
  const size = Math.min(width + 2 * RING_PAD, height + 2 * RING_PAD, room);
  const ring = { left: center - size / 2, top: y + height / 2 - size / 2, size };
  const first = insets.left + MARGIN;
  const last = windowWidth - insets.right - MARGIN;
  const bubbleWidth = Math.min(BUBBLE_MAX_WIDTH, last - first);
  const left = Math.min(Math.max(center - bubbleWidth / 2, first), Math.max(first, last - bubbleWidth));
  const arrowCenter = Math.min(
    Math.max(center - left, ARROW_MARGIN),
    Math.max(ARROW_MARGIN, bubbleWidth - ARROW_MARGIN),
  );
  return {
    ring,
    bubble: { left, top: ring.top + size + 6 + 0.7 * ARROW_SIZE, width: bubbleWidth },
    arrowCenter,
  };
}
