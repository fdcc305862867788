/** Work that is done while a list moves, in the time that its frames leave over. */
export { Chore } from './chores';
export { fetchInTurn, isMoving, noteMovement } from './pictures';
