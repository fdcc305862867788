export { followDrag } from './drag';
export { followPinch, type Pinch, type Point } from './pinch';
