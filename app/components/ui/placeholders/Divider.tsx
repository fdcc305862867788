/*
 * Draws a horizontal rule whose styling callers can extend through `className`.
 */
import { classNames } from '@app/utils/classNames';
import styles from './placeholders.module.css';

export const Divider = ({ className }: { className?: string }) => (
  <hr className={classNames(styles.divider, className)} />
);
