import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './Placeholder.module.css';

/** Stands where a later version has a screen, and says so. Its header names it and leads back. */
export function Placeholder() {
  const { t } = useTranslation();
  return (
    <section className={styles.page}>
      <span className={styles.mark}>
        <MaterialDesignIcons name="cards-outline" size={40} />
      </span>
      <CustomText as="h2" variant="headline">
        {t('screens:placeholder.title')}
      </CustomText>
      <CustomText as="p" className={styles.body}>
        {t('screens:placeholder.body')}
      </CustomText>
    </section>
  );
}
