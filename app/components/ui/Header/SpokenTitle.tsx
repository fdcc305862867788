import type { ReactNode } from 'react';
import styles from './Header.module.css';

/** The title of a screen whose header is a search field: those who see the screen need none. */
export const SpokenTitle = ({ children }: { children: ReactNode }) => (
  <h1 tabIndex={-1} className={styles.spoken}>
    {children}
  </h1>
);
