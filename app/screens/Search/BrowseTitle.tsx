import { MaterialDesignIcons, type GlyphName } from '@app/components/Icon';
import { CustomText } from '@app/components/Text';
import styles from './Search.module.css';

/** Above each part of what the search screen shows before anything is typed. */
export const BrowseTitle = ({ icon, children }: { icon: GlyphName; children: string }) => (
  <CustomText as="h2" className={styles.browseTitle}>
    <MaterialDesignIcons name={icon} size={18} color="var(--primary)" />
    {children}
  </CustomText>
);
