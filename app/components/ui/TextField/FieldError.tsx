import { CustomText } from '@app/components/ui/Text';
import styles from './TextField.module.css';

/** Says what is wrong with a field, and takes no room while nothing is. */
export const FieldError = ({ message, id }: { message: string | null | undefined; id?: string }) => (
  <CustomText as="p" variant="bodySmall" id={id} role="alert" className={styles.error}>
    {message}
  </CustomText>
);
