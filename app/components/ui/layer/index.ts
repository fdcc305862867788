export { focusBehind, keepFocus } from './keepFocus';
export { Layer } from './Layer';
export { Still } from './Still';
export { useBack } from './useBack';
export { useKeyboardHeight } from './useKeyboardHeight';
export { usePresence } from './usePresence';
export { useTopLayer } from './useTopLayer';
