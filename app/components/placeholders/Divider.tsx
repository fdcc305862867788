/*
 * Draws a horizontal rule, with the caller's class added after its own.
 */
import styles from './placeholders.module.css';

export const Divider = ({ className }: { className?: string }) => (
  <hr className={className ? `${styles.divider} ${className}` : styles.divider} />
);
