/*
 * Shows the running version and asks whether a newer one exists, once at mount for the label and
 * again at a press.
 */
import { useEffect, useState } from 'react';
import { openAddress } from '@platform/openAddress';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { getCurrentVersion, needUpdate } from '@app/services/appVersion';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './Settings.module.css';

/** Tells the app's version, and leads to a newer one. */
export function VersionFooter() {
  const { t } = useTranslation();
  const [hasUpdate, setHasUpdate] = useState(false);
  // No answer counts as no update: the label appears only when one is definitely needed.
  useEffect(() => void needUpdate().then((answer) => setHasUpdate(answer?.isNeeded === true)), []);

  // Asks afresh instead of relying on the label. A missing answer is reported as a connection
  // error, a needed update opens the store, and anything else says the app is up to date.
  // Exceptions go to the handler at the press.
  async function checkUpdate() {
    const answer = await needUpdate();
    if (!answer) notify({ messageKey: 'toasts:general.connectionError' }, 'error');
    else if (answer.isNeeded) openAddress(answer.storeUrl);
    else notify({ messageKey: 'screens:settings.appUpToDate' });
  }

  return (
    <Pressable className={styles.version} onPress={() => void checkUpdate().catch(recordErrorOnce)}>
      <CustomText>v{getCurrentVersion()}</CustomText>
      {hasUpdate && (
        <CustomText className={styles.update}>{t('screens:settings.updateAvailable')}</CustomText>
      )}
    </Pressable>
  );
}
