export { Layer } from './Layer';
export { Still } from './Still';
export { useKeyboardHeight } from './useKeyboardHeight';
export { usePresence } from './usePresence';
export { useTopLayer } from './useTopLayer';
