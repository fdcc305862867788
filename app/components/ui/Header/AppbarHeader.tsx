import type { CSSProperties, ReactNode } from 'react';
import styles from './Header.module.css';

interface AppbarHeaderProps {
  /** Before the title: the way back. */
  start?: ReactNode;
  /** After the title: buttons, the one used most at the edge. */
  end?: ReactNode;
  /** The title. It stands in the middle of the screen while the sides leave it room. */
  children?: ReactNode;
  /** The middle takes all the room between the sides, as a search field does. */
  fill?: boolean;
  /** The header has the page's background, so that it is one with the content below. */
  flat?: boolean;
  className?: string;
  style?: CSSProperties;
}

/** The bar at the top of a screen, under the phone's status bar. */
export default function AppbarHeader({
  start,
  end,
  children,
  fill,
  flat,
  className = '',
  style,
}: AppbarHeaderProps) {
  return (
    <header
      className={`${styles.bar} ${className}`}
      style={style}
      data-fill={fill || undefined}
      data-flat={flat || undefined}
    >
      <div className={styles.start}>{start}</div>
      <div className={styles.middle}>{children}</div>
      <div className={styles.end}>{end}</div>
    </header>
  );
}
