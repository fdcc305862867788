/** The community: who else collects, what they have, and what those have done whom the user follows. */
import { useState } from 'react';
import { useIsLoggedIn } from '@app/components/cards';
import { SignInCard } from '@app/components/social/SignInCard';
import { HeaderScrollShadow } from '@app/components/ui/Header';
import { ScrollView } from '@app/components/ui/scroll';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import { liveValue } from '@app/utils/liveValue';
import { DiscoverCommunity } from './CommunityBlock';
import { SignedInSocial } from './SignedInSocial';
import { SocialHeader } from './SocialHeader';
import styles from './home.module.css';

export default function SocialHome() {
  const isLoggedIn = useIsLoggedIn();
  const uid = useAppState(({ loginReducer }) => loginReducer.uid) ?? '';
  // The key remounts everything when another user signs in, so that no state of the former one is left.
  return (
    <div className={styles.screen}>
      {isLoggedIn ? <SignedInSocial key={uid} uid={uid} /> : <SignedOutSocial />}
    </div>
  );
}

function SignedOutSocial() {
  const { t } = useTranslation();
  const [scrollY] = useState(() => liveValue(0));
  return (
    <>
      <SocialHeader />
      <HeaderScrollShadow scrollY={scrollY} />
      <ScrollView scrollY={scrollY} contentClassName={styles.content}>
        <SignInCard
          icon="account-group-outline"
          title={t('screens:social.signedOutTitle')}
          body={t('screens:social.signedOutBody')}
          testID="social-sign-in"
        />
        <DiscoverCommunity />
      </ScrollView>
    </>
  );
}
