/*
 * Shows one switch for each kind of social notification, provided the device lets notifications
 * through at all. Two answers have to arrive first, the permission and the user's settings, and
 * the content picks a hint, an error, a skeleton or the switches by which of them are there.
 */
import { Fragment, useState } from 'react';
import {
  PermissionHintRow,
  RowDivider,
  SectionCard,
  SectionHeader,
  SwitchRow,
} from '@app/components/settings';
import { useTranslation } from '@app/lib/i18n';
import {
  enableNotifications,
  lastKnownNotificationPermissionOn,
  useNotificationPermission,
} from '@app/lib/push/permission';
import { setOwnSocial, useOwnSocial, useOwnSocialStatus } from '@app/lib/social/ownSocial';
import { LoadFailed, RowsSkeleton } from './LoadStates';

/** Which of the settings each text names. */
const KINDS = {
  newFollowers: 'notifyNewFollower',
  tradeMatches: 'notifyTradeMatch',
  highlights: 'notifyHighlights',
  weeklyRecap: 'notifyWeeklyRecap',
} as const;

export function SocialNotificationsSection() {
  const { t } = useTranslation();
  return (
    <section>
      <SectionHeader label={t('screens:settings.socialNotifications.header')} />
      <SectionCard>
        <Content />
      </SectionCard>
    </section>
  );
}

function Content() {
  const { t } = useTranslation();
  const text = (name: string) => t(`screens:settings.socialNotifications.${name}`);
  const permission = useNotificationPermission();
  // Read once at mount, to choose the skeleton's height. Only a definite "off" counts; an unknown
  // permission does not.
  const [wasOff] = useState(() => lastKnownNotificationPermissionOn() === false);
  const settings = useOwnSocial();
  const status = useOwnSocialStatus();

  // Comes first because the switches would have no effect without the permission, whatever the
  // settings say.
  if (permission?.on === false)
    return (
      <PermissionHintRow
        heading={text('permissionOff')}
        description={text('permissionOffDescription')}
        onPress={() => void enableNotifications('settings_social')}
      />
    );
  if (permission && !settings && status === 'failed')
    return <LoadFailed text={text('loadFailed')} testID="socialNotificationsError" />;
  // If the permission was last known to be off, the single hint row is likely to follow, so one
  // placeholder row keeps the card from jumping. Otherwise there are four, one for each switch.
  if (!permission || !settings)
    return <RowsSkeleton rows={!permission && wasOff ? 1 : 4} testID="socialNotificationsSkeleton" />;
  // The key names the texts and the value names the setting: newFollowers reads "newFollowers" and
  // "newFollowersDescription", and its switch writes notifyNewFollower.
  return Object.entries(KINDS).map(([name, field], index) => (
    <Fragment key={name}>
      {index > 0 && <RowDivider />}
      <SwitchRow
        heading={text(name)}
        description={text(`${name}Description`)}
        value={settings[field]}
        onValueChange={(isOn) => void setOwnSocial({ [field]: isOn })}
      />
    </Fragment>
  ));
}
