export { springPath, type Spring } from './spring';
export { springValue, type SpringValue } from './springValue';
