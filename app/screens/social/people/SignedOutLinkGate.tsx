/** What a shared link shows to whoever isn't signed in. After signing in the same route shows the page itself. */
import { useNavigation, useRoute } from '@react-navigation/core';
import { Button } from '@app/components/ui/Button';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { Scroller } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './people.module.css';

interface Variant {
  title: string;
  icon: GlyphName;
  heading: string;
}

const PROFILE: Variant = {
  title: 'navigation.headers.profile',
  icon: 'account-circle-outline',
  heading: 'screens:social.linkGateProfileTitle',
};
const VARIANTS: Readonly<Record<string, Variant>> = {
  PublicList: {
    title: 'navigation.headers.publicList',
    icon: 'format-list-bulleted',
    heading: 'screens:social.linkGateListTitle',
  },
  PublicWatchlist: {
    title: 'navigation.headers.publicWatchlist',
    icon: 'star-outline',
    heading: 'screens:social.linkGateWatchlistTitle',
  },
};

export default function SignedOutLinkGate() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { name, params } = useRoute();
  const { title, icon, heading } = VARIANTS[name] ?? PROFILE;
  const { username } = (params ?? {}) as { username?: unknown };
  const isNamed = !VARIANTS[name] && typeof username === 'string' && username !== '';
  return (
    <>
      <AppbarHeader start={<BackAction />}>
        <HeaderTitleBlock title={isNamed ? username : t(title)} />
      </AppbarHeader>
      <Scroller>
        <section className={styles.gate}>
          <MaterialDesignIcons name={icon} size={32} className={styles.gateIcon} />
          <CustomText as="h2" className={styles.gateTitle}>
            {t(heading)}
          </CustomText>
          <CustomText as="p" className={styles.gateBody}>
            {t('screens:social.linkGateBody')}
          </CustomText>
          <Button
            mode="contained"
            testID="link-gate-sign-in"
            onPress={() => navigation.navigate('AuthStack')}
          >
            {t('screens:social.signIn')}
          </Button>
        </section>
      </Scroller>
    </>
  );
}
