/*
 * Shows a large icon above a title and a hint, centred on what the caller passes in.
 */
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import styles from './Artists.module.css';

/**
 * Both texts are shown as they come, so the caller has to translate them and fill in the query.
 */
interface Props {
  icon: GlyphName;
  title: string;
  hint: string;
}

/** Replaces the list when there are no artists to show. */
export const Message = ({ icon, title, hint }: Props) => (
  <div className={styles.message}>
    <MaterialDesignIcons name={icon} size={56} color="var(--border)" />
    <CustomText as="p" variant="title">
      {title}
    </CustomText>
    <CustomText as="p" variant="bodyMedium" className={styles.hint}>
      {hint}
    </CustomText>
  </div>
);
