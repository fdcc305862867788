/**
 * The content of a list's rows: names, and beside them figures and buttons. They share a line; where the list is narrow
 * or its text large, all rows alike put figures and buttons below the names, which are never cut for them.
 */
import type { HTMLAttributes } from 'react';
import { classNames } from '@app/utils/classNames';
import styles from './Row.module.css';

/** The first child holds the row's names, the others its figures and buttons. */
export const RowBody = ({ className, ...rest }: HTMLAttributes<HTMLElement>) => (
  <span {...rest} className={classNames(styles.body, className)} />
);

/** Amounts and how they have changed: one above the other at the row's end, or in a line below the names. */
export const RowFigures = ({ className, ...rest }: HTMLAttributes<HTMLElement>) => (
  <span {...rest} className={classNames(styles.figures, className)} />
);
