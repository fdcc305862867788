import { Children, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { keepNoticesAbove } from '@app/lib/notices/clearance';
import { classNames } from '@app/utils/classNames';
import { layOutActions } from './actionLayout';
import styles from './ActionRow.module.css';

/**
 * The buttons at the end of a dialog, a sheet or a form, the main one last. They share a line as long as their words stay
 * whole in it. Where they stand one above the other the main one comes first, for the eye and for the keyboard.
 */
export function ActionRow({ className, children }: { className?: string; children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null);
  const [isStacked, setStacked] = useState(false);
  useLayoutEffect(
    () => layOutActions(row.current!, (isStacked) => keepingFocus(row.current!, () => setStacked(isStacked))),
    [children],
  );
  useLayoutEffect(() => keepNoticesAbove(row.current), []);
  const buttons = Children.toArray(children);
  return (
    <div ref={row} data-layout="equal" className={classNames(styles.row, className)}>
      {isStacked ? buttons.reverse() : buttons}
    </div>
  );
}

/** Renders before anything is painted. A button that changes places with another one would lose the focus. */
function keepingFocus(row: HTMLElement, turn: () => void) {
  const focused = row.querySelector<HTMLElement>(':focus');
  flushSync(turn);
  if (!focused?.matches(':focus')) focused?.focus({ preventScroll: true });
}
