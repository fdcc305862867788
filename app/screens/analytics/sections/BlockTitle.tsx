import { CustomText } from '@app/components/ui/Text';
import styles from './sections.module.css';

/** The heading of one of several blocks of rows in a card. */
export const BlockTitle = ({ children }: { children: string }) => (
  <CustomText as="h3" className={styles.blockTitle}>
    {children}
  </CustomText>
);
