import styles from './Switch.module.css';

/**
 * The picture of a switch. The whole row around it is the control (`role="switch"`), so that a tap anywhere on the row
 * counts, and counts once.
 */
export const Switch = ({ on }: { on: boolean }) => (
  <span className={styles.switch} data-on={on ? '' : undefined} aria-hidden />
);
