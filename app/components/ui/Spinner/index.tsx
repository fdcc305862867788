import styles from './Spinner.module.css';

/** Something is under way that can't be measured; whoever shows it says what. */
export const Spinner = ({ size = 24, color }: { size?: number; color?: string }) => (
  <svg
    viewBox="0 0 24 24"
    width={size}
    height={size}
    className={styles.spinner}
    style={{ color }}
    aria-hidden
  >
    <circle cx="12" cy="12" r="10" pathLength="100" />
  </svg>
);
