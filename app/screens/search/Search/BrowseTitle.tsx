import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import styles from './Search.module.css';

interface Props {
  icon: GlyphName;
  /** A title that can be pressed stands in a heading of its own. */
  as?: 'h2' | 'span';
  children: string;
}

/** The heading of a section of the search screen, which has several before anything is typed. */
export const BrowseTitle = ({ icon, as = 'h2', children }: Props) => (
  <CustomText as={as} className={styles.browseTitle}>
    <MaterialDesignIcons name={icon} size={18} color="var(--primary)" />
    {children}
  </CustomText>
);
