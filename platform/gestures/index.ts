export { followDrag, type DragRules, type Way } from './drag';
export { followPinch, type Pinch, type PinchRules, type Point } from './pinch';
