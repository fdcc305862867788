/*
 * Shows who may see the user's profile and lets them change it, including a reset of the private
 * link. The section waits for the user's own social settings, with a skeleton or an error in their
 * place, and mounts the rows only once they are there. The switches write single fields through
 * the shared settings, from which the rows read them back. The link reset lives in a hook that
 * gives the rows a function to ask with and a dialog they have to render.
 */
import { useNavigation } from '@react-navigation/core';
import { useRef } from 'react';
import { NavRow, RowDivider, SectionCard, SectionHeader, SwitchRow } from '@app/components/settings';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { ownProfileUrl, shareOwnProfile } from '@app/lib/sharing/shareLinks';
import {
  ownSocialUid,
  setOwnSocial,
  setOwnSocialLocal,
  useOwnSocial,
  useOwnSocialStatus,
} from '@app/lib/social/ownSocial';
import { recordSocialFault, resetPrivateLink } from '@app/services/social';
import { LoadFailed, RowsSkeleton } from './LoadStates';
import styles from './Settings.module.css';

export function PrivacySection() {
  const { t } = useTranslation();
  const status = useOwnSocialStatus();
  // Settings at hand win over the status: if a later load fails, the rows stay and no error takes
  // their place. Without settings, any status other than "failed" shows the skeleton.
  const hasSettings = useOwnSocial() !== null;
  return (
    <section>
      <SectionHeader label={t('screens:settings.privacyHeader')} />
      <SectionCard>
        {hasSettings && <PrivacyRows />}
        {!hasSettings && status === 'failed' && (
          <LoadFailed text={t('screens:settings.privacy.loadFailed')} testID="privacyError" />
        )}
        {!hasSettings && status !== 'failed' && <RowsSkeleton rows={4} testID="privacySkeleton" />}
      </SectionCard>
    </section>
  );
}

function PrivacyRows() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // The exclamation mark relies on the section above, which mounts these rows only when the
  // settings aren't null.
  const { isPrivate, hideValues, leaderboardOptIn } = useOwnSocial()!;
  const text = (name: string) => t(`screens:settings.privacy.${name}`);
  // The row that calls ask exists only for a private profile, but the dialog is rendered outside
  // that condition. It thus stays up if the profile turns public while it is open.
  const { ask, dialog } = useLinkReset();
  return (
    <>
      <SwitchRow
        heading={text('privateProfile')}
        description={text('privateProfileDescription')}
        value={isPrivate}
        onValueChange={(isPrivate) => void setOwnSocial({ isPrivate })}
      />
      <RowDivider />
      <SwitchRow
        heading={text('hideValues')}
        description={text('hideValuesDescription')}
        value={hideValues}
        onValueChange={(hideValues) => void setOwnSocial({ hideValues })}
      />
      <RowDivider />
      <SwitchRow
        heading={text('leaderboards')}
        description={text('leaderboardsDescription')}
        value={leaderboardOptIn}
        onValueChange={(leaderboardOptIn) => void setOwnSocial({ leaderboardOptIn })}
      />
      {isPrivate && (
        <>
          <RowDivider />
          <div className={styles.bleed}>
            <NavRow
              icon="link-variant"
              label={text('resetLink')}
              chevron={false}
              testID="resetPrivateLink"
              onPress={ask}
            />
          </div>
        </>
      )}
      <RowDivider />
      <div className={styles.bleed}>
        <NavRow
          icon="account-cancel-outline"
          label={text('blockedUsers')}
          testID="blockedUsers"
          onPress={() => navigation.navigate('BlockedUsers')}
        />
      </div>
      {dialog}
    </>
  );
}

/** Makes the former private link useless, and hands over the new one. */
function useLinkReset() {
  const { t } = useTranslation();
  // One dialog serves both steps, first the question and then the new link, so whoever uses this
  // hook must render it for either to appear.
  const { confirm, dialog } = useConfirmDialog();
  // A ref takes effect at once, where state would let a second call through before the next
  // render.
  const isRunning = useRef(false);

  async function reset() {
    if (isRunning.current) return;
    isRunning.current = true;
    // Remembered before the request so that the answer can be matched to the user who asked for
    // it.
    const userId = ownSocialUid();
    // A failure is recorded here and becomes undefined, so it ends in the same error notice as an
    // answer without a key.
    const key = await resetPrivateLink().catch((error) => {
      recordSocialFault(error);
      return undefined;
    });
    // Released before the early returns below; after any of them the next attempt would otherwise
    // be blocked until the component mounts again.
    isRunning.current = false;
    // Another user's settings are none of this one's business.
    if (ownSocialUid() !== userId) return;
    if (!key) return void notify({ messageKey: 'toasts:social.resetLinkFailed' }, 'error');
    setOwnSocialLocal({ privateLinkKey: key });
    const link = ownProfileUrl(key);
    // The key has been renewed even if no address can be made from it, so this is still a success,
    // only without a link to show.
    if (!link) return void notify({ messageKey: 'toasts:social.privateLinkReset' }, 'success');
    confirm({
      title: t('screens:settings.privacy.newLinkTitle'),
      body: t('screens:settings.privacy.newLinkBody'),
      icon: 'link-variant',
      content: (
        <CustomText as="p" dir="ltr" className={styles.link} data-testid="newPrivateLink">
          {link}
        </CustomText>
      ),
      confirmText: t('buttons.share'),
      cancelText: t('buttons.done'),
      onConfirm: () => void shareOwnProfile(async () => true),
    });
  }

  const ask = () =>
    confirm({
      title: t('screens:settings.privacy.resetLinkTitle'),
      body: t('screens:settings.privacy.resetLinkBody'),
      confirmText: t('screens:settings.privacy.resetLinkConfirm'),
      destructive: true,
      onConfirm: () => void reset(),
    });
  return { ask, dialog };
}
