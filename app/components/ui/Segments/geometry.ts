export interface Box {
  start: number;
  width: number;
}

/** The thumb's place and width at a position, interpolated between two segments. */
export function boxAt(boxes: readonly Box[], position: number): Box {
  const inside = Math.min(Math.max(position, 0), boxes.length - 1);
  const from = boxes[Math.floor(inside)] ?? { start: 0, width: 0 };
  const to = boxes[Math.ceil(inside)] ?? from;
  const part = inside % 1;
  return {
    start: from.start + (to.start - from.start) * part,
    width: from.width + (to.width - from.width) * part,
  };
}
