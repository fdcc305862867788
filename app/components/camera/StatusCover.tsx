import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import styles from './StatusCover.module.css';

interface Props {
  icon: GlyphName;
  title: string;
  subtitle: string;
  onPress: () => void;
}

/** Stands in the picture's place while the camera rests or can't run; a press anywhere wakes it. */
export const StatusCover = ({ icon, title, subtitle, onPress }: Props) => (
  <Pressable accessibilityLabel={`${title}. ${subtitle}`} className={styles.cover} onPress={onPress}>
    <MaterialDesignIcons name={icon} size={48} className={styles.dim} />
    <CustomText className={styles.title}>{title}</CustomText>
    <CustomText variant="bodyMedium" className={styles.dim}>
      {subtitle}
    </CustomText>
  </Pressable>
);
