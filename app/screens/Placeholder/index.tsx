import { Button } from '@app/components/Button';
import { MaterialDesignIcons } from '@app/components/Icon';
import { CustomText } from '@app/components/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './Placeholder.module.css';

/** Stands where a later version has a screen, and says so. Its header names it and leads back. */
export function Placeholder() {
  const { t } = useTranslation('screens');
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

interface StepPlaceholderProps {
  title: string;
  onContinue: () => void;
}

/** For a step of the first run that doesn't exist yet: the way leads on. */
export function StepPlaceholder({ title, onContinue }: StepPlaceholderProps) {
  const { t } = useTranslation('screens');
  return (
    <main className={styles.page}>
      <span className={styles.mark}>
        <MaterialDesignIcons name="cards-outline" size={40} />
      </span>
      <CustomText as="h1" variant="headline">
        {title}
      </CustomText>
      <Button mode="contained" onPress={onContinue}>
        {t('screens:placeholder.continue')}
      </Button>
    </main>
  );
}
