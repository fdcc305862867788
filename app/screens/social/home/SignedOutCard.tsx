/*
 * Shows a signed-out visitor what an account would bring, as an icon, a title, a text and a
 * button. It takes no props and keeps no state; the button's whole effect is to navigate to
 * AuthStack, and what happens after that is up to the navigator.
 */
import { useNavigation } from '@react-navigation/core';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './home.module.css';

/** What signing in brings. */
export function SignedOutCard() {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  return (
    <section className={styles.signedOutCard}>
      <MaterialDesignIcons name="account-group-outline" size={32} color="var(--primary)" />
      <CustomText as="h2" className={styles.cardTitle}>
        {t('screens:social.signedOutTitle')}
      </CustomText>
      <CustomText as="p" className={styles.cardSub}>
        {t('screens:social.signedOutBody')}
      </CustomText>
      <Button mode="contained" testID="social-sign-in" onPress={() => navigate('AuthStack')}>
        {t('screens:social.signIn')}
      </Button>
    </section>
  );
}
