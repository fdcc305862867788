/**
 * What tells the rows of a list apart, and what each is worth or can do. Beside each other they share a line; where the
 * list is narrow or its text large, all rows alike put figures and buttons below the names, which are never cut for them.
 */
import type { HTMLAttributes } from 'react';
import { classNames } from '@app/utils/classNames';
import styles from './Row.module.css';

/** Its first child is what tells the row apart; the others follow it. */
export const RowBody = ({ className, ...rest }: HTMLAttributes<HTMLElement>) => (
  <span {...rest} className={classNames(styles.body, className)} />
);

/** Amounts and how they have changed: one above the other at the row's end, or in a line below the names. */
export const RowFigures = ({ className, ...rest }: HTMLAttributes<HTMLElement>) => (
  <span {...rest} className={classNames(styles.figures, className)} />
);
