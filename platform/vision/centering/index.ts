/** The part of measuring cards that the page needs; the measuring itself runs in the worker. */
export { CENTERING_BACK_HASHES, DESIGNS, type BackDesign } from './backs';
export { CARD_H, CARD_W, isHorizontal, lineLength, SIDES, type Side } from './card';
export type { MeasuredEdge, MeasuredFrame } from './measure';
export { R, REASONS, type Reason } from './reasons';
export { median } from './straightEdges';
export { WARP_IMAGE_H, WARP_IMAGE_W, WARP_MARGIN_MM, WARP_PX_PER_MM } from './warp';
