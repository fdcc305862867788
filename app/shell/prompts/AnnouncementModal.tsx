/*
 * Picks at most one unread announcement when the modal mounts and shows it once nothing else holds
 * the prompts back. Opening it marks it as read and raises a flag in the store, which pauses the
 * scanner here and makes the review prompt and the region hint wait. Both buttons and a dismissal
 * lower the flag again; the "try it" button also requests a camera tool and goes to the scan tab.
 */
import { useEffect, useEffectEvent, useId, useState } from 'react';
import { setAnnouncementVisible } from '@app/actions/tempActions';
import { usePausedScanner } from '@app/components/scans/usePausedScanner';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { CustomText } from '@app/components/ui/Text';
import {
  ANNOUNCEMENTS,
  markAnnouncementRead,
  pickNextUnread,
  readAnnouncementIds,
  type Announcement,
} from '@app/lib/announcements';
import { requestCameraTool } from '@app/lib/cameraToolRequest';
import { useTranslation } from '@app/lib/i18n';
import NavigationService from '@app/navigation/NavigationService';
import { insideTab } from '@app/navigation/routes';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import styles from './prompts.module.css';
import { usePresenterBlocked } from './usePresenterBlocked';

/**
 * Kept outside the components, so that a remount within the same run doesn't bring up the next
 * announcement.
 */
let hasShownOne = false;

/** Tells of one new thing that the user hasn't heard of yet; the next one waits for the next start. */
export function AnnouncementModal() {
  // Picked once, on mounting. Opening marks the announcement as read, so picking again on a later
  // render would swap it under the user's eyes.
  const [announcement] = useState(() =>
    hasShownOne ? undefined : pickNextUnread(ANNOUNCEMENTS, readAnnouncementIds()),
  );
  return announcement && <AnnouncementDialog announcement={announcement} />;
}

function AnnouncementDialog({ announcement }: { announcement: Announcement }) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const isBlocked = usePresenterBlocked();
  const visible = useAppState(({ tempReducer }) => tempReducer.announcementVisible);
  const titleId = useId();
  const { id, icon, titleKey, bodyKey, featureKeys = [], noteKey, cta } = announcement;
  usePausedScanner(visible);

  // Marked as read on opening rather than on closing: an app that is quit with the dialog open
  // doesn't show it again.
  const open = useEffectEvent(() => {
    hasShownOne = true;
    markAnnouncementRead(id);
    dispatch(setAnnouncementVisible(true));
  });
  // Runs again when the block lifts. It only ever opens, so a block that begins later doesn't
  // close a dialog already shown.
  useEffect(() => {
    if (!isBlocked && !hasShownOne) open();
  }, [isBlocked]);
  // Without this, unmounting an open dialog would leave the flag up, and the prompts that wait for
  // it would stay away.
  useEffect(() => () => void dispatch(setAnnouncementVisible(false)), [dispatch]);

  const close = () => dispatch(setAnnouncementVisible(false));

  function tryIt({ tool, route }: NonNullable<Announcement['cta']>) {
    // Once the dialog has been closed, a further press must not request the tool and navigate
    // again.
    if (!visible) return;
    close();
    // Requested before navigating, so that the request is already placed when the scan tab comes
    // to the front.
    requestCameraTool(tool);
    NavigationService.navigate('Tabs', insideTab('ScanTab', route));
  }

  return (
    <Modal visible={visible} onDismiss={close} aria-labelledby={titleId} className={styles.news}>
      <div className={styles.newsText}>
        <div className={styles.emblem} aria-hidden>
          <MaterialDesignIcons name={icon} size={36} />
        </div>
        <span className={styles.pill}>{t('components.announcements.new')}</span>
        <CustomText as="h2" variant="title" id={titleId} className={dialogStyles.title}>
          {t(titleKey)}
        </CustomText>
        <CustomText as="p">{t(bodyKey)}</CustomText>
        {featureKeys.length > 0 && (
          <ul className={styles.features}>
            {featureKeys.map((key) => (
              <li key={key}>
                <MaterialDesignIcons name="check-circle" size={20} color="var(--primary)" />
                <CustomText>{t(key)}</CustomText>
              </li>
            ))}
          </ul>
        )}
        {noteKey && <CustomText variant="bodySmall">{t(noteKey)}</CustomText>}
      </div>
      <div className={styles.newsActions}>
        <Button onPress={close}>{t('components.announcements.notNow')}</Button>
        {cta && (
          <Button mode="contained" onPress={() => tryIt(cta)}>
            {t('components.announcements.tryItNow')}
          </Button>
        )}
      </div>
    </Modal>
  );
}
