import styles from './Tag.module.css';

interface Props {
  children: string;
  /** The text in full: a tag has room for a short one only. */
  accessibilityLabel: string;
  tone?: 'subtle' | 'primary';
  testID?: string;
}

/** A short fact about a copy, such as its condition, in a small frame. */
export const Tag = ({ children, accessibilityLabel, tone = 'subtle', testID }: Props) => (
  <span
    role="img"
    aria-label={accessibilityLabel}
    data-tone={tone}
    data-testid={testID}
    className={styles.tag}
  >
    {children}
  </span>
);
