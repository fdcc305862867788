/*
 * Shows a modal with what the viewer can do about another collector: remove them as a follower,
 * report them or block them. Removing and blocking go through hooks that share one confirm
 * function, and its dialog is drawn beside the modal, not inside it. Reporting is left to the
 * parent. Each entry closes the menu first and then acts, so a confirmation can outlive the menu
 * that led to it.
 */
import { useId } from 'react';
import { useBlockConfirm } from '@app/components/social/useBlockConfirm';
import { useRemoveFollower } from '@app/components/social/useRemoveFollower';
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import type { SocialProfile } from '@app/services/social';
import styles from './Profile.module.css';

interface Props {
  profile: SocialProfile;
  /** The collector's name as the screen shows it. */
  name: string;
  visible: boolean;
  onDismiss: () => void;
  onReport: () => void;
  /**
   * Handed to removeFollower together with the user, not called by the menu itself. onBlocked goes
   * to block in the same way.
   */
  onRemovedFollower: () => void;
  onBlocked: () => void;
}

/** The actions on another collector. Their confirmation dialogs belong to the menu, so it stays mounted while it is closed. */
export function ProfileMenu({
  profile: { userId, followsViewer },
  name,
  visible,
  onDismiss,
  onReport,
  onRemovedFollower,
  onBlocked,
}: Props) {
  const { t } = useTranslation();
  const titleId = useId();
  const { confirm, dialog } = useConfirmDialog();
  const block = useBlockConfirm(confirm);
  const removeFollower = useRemoveFollower(confirm);

  // Builds one entry of the menu. label is the last part of a key under screens:profile, not the
  // text itself.
  const entry = (icon: GlyphName, label: string, act: () => void, isDestructive = false) => (
    <Pressable
      className={styles.action}
      data-destructive={isDestructive || undefined}
      onPress={() => {
        // Closing comes first, so that the confirmation or the report does not open on top of the
        // menu.
        onDismiss();
        act();
      }}
    >
      <MaterialDesignIcons name={icon} />
      {t(`screens:profile.${label}`)}
    </Pressable>
  );

  return (
    <>
      <Modal visible={visible} onDismiss={onDismiss} aria-labelledby={titleId}>
        <CustomText as="h2" dir="auto" id={titleId} numberOfLines={1} className={dialogStyles.title}>
          {name}
        </CustomText>
        <div className={styles.actions}>
          {followsViewer &&
            entry('account-remove-outline', 'removeFollower', () =>
              removeFollower({ userId, name }, onRemovedFollower),
            )}
          {entry('flag-outline', 'report', onReport)}
          {entry('block-helper', 'block', () => block({ userId, name }, onBlocked), true)}
        </div>
      </Modal>
      {dialog}
    </>
  );
}
