/*
 * Draws one translated paragraph; it takes no props and depends on nothing but the language.
 */
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './Disclaimer.module.css';

/** Says whose app this isn't. */
export function Disclaimer() {
  const { t } = useTranslation();
  return (
    <CustomText as="p" className={styles.disclaimer}>
      {t('components.disclaimer.text')}
    </CustomText>
  );
}
