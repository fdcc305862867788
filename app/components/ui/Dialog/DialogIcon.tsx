import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import styles from './Dialog.module.css';

/** The round badge at the top of a dialog: an icon on a light tint of its own colour. */
export const DialogIcon = ({ name, color }: { name: GlyphName; color: string }) => (
  <div className={styles.iconRow} style={{ color }} aria-hidden>
    <div className={styles.iconCircle}>
      <MaterialDesignIcons name={name} size={28} />
    </div>
  </div>
);
