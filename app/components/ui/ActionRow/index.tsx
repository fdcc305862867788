import { useLayoutEffect, useRef, type ReactNode } from 'react';
import { keepNoticesAbove } from '@app/lib/notices/clearance';
import { classNames } from '@app/utils/classNames';
import { layOutActions } from './actionLayout';
import styles from './ActionRow.module.css';

/**
 * The buttons at the end of a dialog, a sheet or a form, the main one last. They share a line as long as their words stay
 * whole in it.
 */
export function ActionRow({ className, children }: { className?: string; children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => layOutActions(row.current!), [children]);
  useLayoutEffect(() => keepNoticesAbove(row.current), []);
  return (
    <div ref={row} data-layout="equal" className={classNames(styles.row, className)}>
      {children}
    </div>
  );
}
