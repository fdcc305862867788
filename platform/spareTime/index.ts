/** Work that is done while a list moves, in the time that its frames leave over. */
export { FrameTask } from './scheduler';
export { fetchInTurn, isMoving, noteMovement } from './pictures';
