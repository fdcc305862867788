import type { KeyboardEvent } from 'react';

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1, ArrowRight: 1, ArrowLeft: -1 };

/** React hands an element the keys of a dialog that was drawn inside it, too. */
export const isOwnKey = ({ target, currentTarget }: KeyboardEvent<HTMLElement>): boolean =>
  (target as HTMLElement).closest('dialog') === currentTarget.closest('dialog');

/**
 * Moves the focus by arrow keys, Home and End among the controls of a group, of which Tab reaches one only. Returns the
 * control that has the focus now, or undefined for any other key.
 */
export function moveFocus(event: KeyboardEvent<HTMLElement>, selector: string): HTMLElement | undefined {
  if (!isOwnKey(event)) return undefined;
  const group = event.currentTarget;
  const controls = [...group.querySelectorAll<HTMLElement>(`${selector}:enabled`)];
  const here = controls.indexOf(event.target as HTMLElement);
  const sideways = event.key === 'ArrowRight' || event.key === 'ArrowLeft';
  const mirrored = sideways && getComputedStyle(group).direction === 'rtl';
  const step = (STEPS[event.key] ?? 0) * (mirrored ? -1 : 1);
  const ends: Readonly<Record<string, number>> = { Home: 0, End: controls.length - 1 };
  const next = step ? (here + step + controls.length) % controls.length : ends[event.key];
  const control = next === undefined ? undefined : controls[next];
  if (!control || control === event.target) return undefined;
  event.preventDefault();
  control.focus();
  return control;
}
