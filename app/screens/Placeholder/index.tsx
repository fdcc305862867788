import { useNavigation } from '@react-navigation/core';
import { Button } from '@app/components/Button';
import { MaterialDesignIcons } from '@app/components/Icon';
import { CustomText } from '@app/components/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './Placeholder.module.css';

interface PlaceholderProps {
  /** The key of what the user calls the screen that is missing. */
  name: string;
}

/** Stands where a later version has a screen, says so, and leads back to where there is something to do. */
export function PlaceholderScreen({ name }: PlaceholderProps) {
  const { t } = useTranslation('screens');
  const navigation = useNavigation();
  return (
    <section className={styles.page}>
      <span className={styles.mark}>
        <MaterialDesignIcons name="cards-outline" size={40} />
      </span>
      <CustomText as="h2" variant="headline">
        {t('screens:placeholder.title', { name: t(name) })}
      </CustomText>
      <CustomText as="p" className={styles.body}>
        {t('screens:placeholder.body')}
      </CustomText>
      {navigation.canGoBack() && (
        <Button mode="outlined" onPress={navigation.goBack}>
          {t('common:buttons.back')}
        </Button>
      )}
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
