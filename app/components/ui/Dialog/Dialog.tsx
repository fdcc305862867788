/*
 * Draws a question in a `Layer`: an icon, a title, a body and free content, with a row of up to
 * three buttons apart from them. `Dialog` uses the props for texts and layout itself and hands the
 * others to `Actions`, which works out from them which buttons exist. Neither keeps any state: a
 * press only calls back, so the dialog stays until its owner changes `visible`.
 */
import { useId, type ReactNode } from 'react';
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import type { GlyphName } from '@app/components/ui/Icon';
import { Layer } from '@app/components/ui/layer';
import { dialogStyles } from '@app/components/ui/Modal';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { classNames } from '@app/utils/classNames';
import { DialogIcon } from './DialogIcon';
import styles from './Dialog.module.css';

export interface DialogProps {
  visible: boolean;
  /** Another value is another question in the same place: it is read out, and no button has the focus any more. */
  question?: unknown;
  /** Called by the cancel button, a tap outside and the back button. Without it the dialog can't be left. */
  onDismiss?: () => void;
  titleText?: string;
  bodyText?: string;
  /** Shown under the body. */
  children?: ReactNode;
  confirm?: () => void;
  confirmText?: string;
  cancelText?: string;
  hideCancel?: boolean;
  hideConfirm?: boolean;
  /** There is nothing to confirm yet. */
  confirmDisabled?: boolean;
  /** After `confirm`, dismisses as well. */
  closeAfterConfirm?: boolean;
  /** The confirmed action is under way; it can only be cancelled. */
  loading?: boolean;
  icon?: GlyphName;
  destructive?: boolean;
  secondaryText?: string;
  onSecondary?: () => void;
  secondaryDestructive?: boolean;
  /** Puts the buttons above the texts: a second tap at the place of the first does nothing. */
  actionsFirst?: boolean;
  /** In CSS pixels. */
  maxWidth?: number;
}

export function Dialog({
  visible,
  question,
  onDismiss,
  titleText,
  bodyText,
  children,
  icon,
  destructive,
  actionsFirst,
  maxWidth = 380,
  ...actions
}: DialogProps) {
  // Unique for each dialog, so that one never takes its name from the texts of another. The title
  // names the dialog and the body describes it; without a title the body is the name, and is then
  // not given as the description too.
  const id = useId();
  const titleId = `${id}title`;
  const bodyId = `${id}body`;
  return (
    <Layer
      visible={visible}
      question={question}
      onDismiss={onDismiss}
      role="alertdialog"
      aria-labelledby={titleText ? titleId : bodyId}
      aria-describedby={bodyText && titleText ? bodyId : undefined}
    >
      <div
        className={styles.dialog}
        style={{ maxInlineSize: maxWidth }}
        data-centred={icon ? '' : undefined}
        data-actions-first={actionsFirst ? '' : undefined}
      >
        <div className={styles.scroll}>
          {icon && <DialogIcon name={icon} color={destructive ? 'var(--destructive)' : 'var(--primary)'} />}
          {titleText && (
            <CustomText
              as="h2"
              variant="title"
              id={titleId}
              className={classNames(dialogStyles.title, styles.title)}
              data-alone={bodyText ? undefined : ''}
            >
              {titleText}
            </CustomText>
          )}
          {bodyText && (
            <CustomText
              as="p"
              variant="bodyMedium"
              id={bodyId}
              className={classNames(
                dialogStyles.content,
                !titleText && !icon && dialogStyles.contentFirst,
                styles.body,
              )}
            >
              {bodyText}
            </CustomText>
          )}
          {children && <div className={dialogStyles.content}>{children}</div>}
        </div>
        <Actions {...actions} destructive={destructive} onDismiss={onDismiss} />
      </div>
    </Layer>
  );
}

/**
 * Whatever `Dialog` doesn't take out of its props arrives here by itself. `destructive` and
 * `onDismiss` are needed in both places, so they aren't omitted, and `Dialog` passes them on by
 * hand.
 */
type ActionProps = Omit<
  DialogProps,
  'visible' | 'question' | 'titleText' | 'bodyText' | 'children' | 'icon' | 'actionsFirst' | 'maxWidth'
>;

/**
 * While `loading`, the secondary button is disabled but the cancel button isn't: that one depends
 * on `onDismiss` alone.
 */
function Actions({
  onDismiss,
  confirm,
  confirmText,
  cancelText,
  hideCancel,
  hideConfirm,
  confirmDisabled,
  closeAfterConfirm,
  loading,
  destructive,
  secondaryText,
  onSecondary,
  secondaryDestructive,
}: ActionProps) {
  const { t } = useTranslation();
  // Each of these three is either falsy, which leaves the button out, or the button's label. An
  // empty `cancelText` also gives the translated word, because of `||`.
  const cancel = !hideCancel && (cancelText || t('buttons.cancel'));
  // There is no default label here: a callback without a text draws no button, nor does a text
  // without a callback.
  const secondary = onSecondary && secondaryText;
  const main = confirm && !hideConfirm && (confirmText || t('buttons.confirm'));
  // With `hideCancel` and neither of the other two, the row itself is left out, not drawn empty.
  if (!cancel && !secondary && !main) return null;
  return (
    <ActionRow className={styles.actions}>
      {cancel && (
        <Button compact mode="outlined" disabled={!onDismiss} onPress={onDismiss} className={styles.cancel}>
          {cancel}
        </Button>
      )}
      {secondary && (
        <Button
          compact
          mode="outlined"
          disabled={loading}
          onPress={onSecondary}
          className={secondaryDestructive ? styles.destructive : undefined}
        >
          {secondary}
        </Button>
      )}
      {main && (
        <Button
          compact
          mode="contained"
          disabled={confirmDisabled}
          loading={loading}
          onPress={() => {
            // The order matters to an owner whose `onDismiss` clears what `confirm` reads. Nothing
            // is awaited in between, so an action that takes time is still running when the dialog
            // is dismissed.
            confirm();
            if (closeAfterConfirm) onDismiss?.();
          }}
          className={destructive ? styles.destructiveFill : undefined}
        >
          {main}
        </Button>
      )}
    </ActionRow>
  );
}
