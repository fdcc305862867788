/** Asks the user of a shared link to sign in. After that the same route shows the page itself. */
import { useRoute } from '@react-navigation/core';
import { SignInCard } from '@app/components/social/SignInCard';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import type { GlyphName } from '@app/components/ui/Icon';
import { Scroller } from '@app/components/ui/scroll';
import { useTranslation } from '@app/lib/i18n';
import styles from './people.module.css';

interface Variant {
  /**
   * title and heading are translation keys, resolved at render, so the constants below do not
   * depend on the language.
   */
  title: string;
  icon: GlyphName;
  heading: string;
}

/**
 * Stands in for each route that has no entry in VARIANTS.
 */
const PROFILE: Variant = {
  title: 'navigation.headers.profile',
  icon: 'account-circle-outline',
  heading: 'screens:social.linkGateProfileTitle',
};
/**
 * Keyed by the name of the route, which must match exactly. A route that needs its own wording
 * gets its entry here.
 */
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
  const { name, params } = useRoute();
  const { title, icon, heading } = VARIANTS[name] ?? PROFILE;
  // The gate serves several routes, so the type of params is not known here. username is read as
  // unknown and checked before use.
  const { username } = (params ?? {}) as { username?: unknown };
  // A username becomes the title just on routes that fall back to PROFILE. On PublicList the
  // translated title stays, even if the params carry a username.
  const isNamed = !VARIANTS[name] && typeof username === 'string' && username !== '';
  return (
    <>
      <AppbarHeader start={<BackAction />}>
        <HeaderTitleBlock title={isNamed ? username : t(title)} />
      </AppbarHeader>
      <Scroller contentClassName={styles.gate}>
        <SignInCard
          icon={icon}
          title={t(heading)}
          body={t('screens:social.linkGateBody')}
          testID="link-gate-sign-in"
        />
      </Scroller>
    </>
  );
}
