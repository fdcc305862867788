/*
 * Changes the account's email address in two stages within one dialog. The form takes the password
 * and the new address, checks both, reauthenticates and has codes mailed; from then on `target`
 * holds the new address and a code field replaces the form. The code for the new address is asked
 * for first and, if the server answers 'halfway', the one for the present address follows. Form
 * submission, verification and resending all go through one busy guard, which also supplies the
 * loading state.
 */
import { useId, useRef, useState } from 'react';
import { EmailField, PasswordField, useField } from '@app/components/profile/fields';
import { ActionRow } from '@app/components/ui/ActionRow';
import { Button } from '@app/components/ui/Button';
import { IconButton } from '@app/components/ui/IconButton';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { OtpCodeInput } from '@app/components/ui/OtpCodeInput';
import { CustomText } from '@app/components/ui/Text';
import { emailCodeRefusalKey, isEmailAddress } from '@app/lib/auth/emailAddress';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { useBusyGuard } from '@app/lib/useGuard';
import { reauthenticate, requestEmailChange, verifyEmailCode } from './changeEmail';
import styles from './ChangeEmailDialog.module.css';

interface Props {
  /** The account's present address. */
  email: string;
  userId: string | undefined;
  visible: boolean;
  onDismiss: () => void;
}

/** Changes the account's address. The dialog keeps its state while it is closed, except for the typed password. */
export function ChangeEmailDialog({ email, userId, visible, onDismiss }: Props) {
  const { t } = useTranslation();
  const titleId = useId();
  const password = useField();
  const address = useField();
  const addressInput = useRef<HTMLInputElement>(null);
  /** The new address, once codes have been mailed. */
  const [target, setTarget] = useState<string>();
  // Tells which mailbox the code being typed belongs to: the new address while false, the present
  // one once the first code has been accepted.
  const [confirmsCurrent, setConfirmsCurrent] = useState(false);
  const [codeErrorKey, setCodeErrorKey] = useState<string>();
  /** Each mailed code is typed into a field of its own. */
  const [mails, setMails] = useState(0);
  const [loading, run] = useBusyGuard();

  // Cancelling clears the password too, but leaves `target` and the typed address, so someone who
  // closes the dialog to look for the code can reopen it at the same stage.
  function dismiss() {
    password.onChangeText('');
    onDismiss();
  }

  // Shared by the first mailing and by resending. It resolves to true only when the codes were
  // requested successfully; otherwise the stage stays as it is, and an error about the address is
  // shown at its field.
  async function sendCodes(wanted: string): Promise<boolean> {
    const answer = await requestEmailChange(wanted);
    if (typeof answer === 'object') address.setErrorKey(answer.errorKey);
    if (answer !== 'done') return false;
    // A new mailing starts again with the new address, even if the first of the earlier codes had
    // already been accepted.
    setConfirmsCurrent(false);
    setCodeErrorKey(undefined);
    // The count is part of the code field's key, so React mounts an empty field instead of keeping
    // the digits of an older code.
    setMails((mails) => mails + 1);
    setTarget(wanted);
    return true;
  }

  async function submit() {
    // Checked here as well as before the dialog opens, since the change may also need a code sent
    // to the present address.
    const refusal = emailCodeRefusalKey(email);
    if (refusal) return void notify({ messageKey: refusal }, 'info', { long: true });
    if (!password.value) return password.setErrorKey('screens:login.enterPassword');
    // Trimmed and put in lower case before the comparison below, so that the present address in
    // other capitals counts as unchanged.
    const wanted = address.value.trim().toLowerCase();
    if (!isEmailAddress(wanted)) return address.setErrorKey('screens:login.checkEmailValid');
    if (wanted === email.toLowerCase()) return address.setErrorKey('screens:settings.emailUnchanged');
    // Comes after all local checks, so a mistyped address costs no request, and before any
    // mailing, so codes go out only once the password has been accepted.
    const answer = await reauthenticate(email, password.value, userId);
    if (answer === 'refused') password.setErrorKey('screens:login.incorrectPassword');
    if (answer === 'done') await sendCodes(wanted);
  }

  async function verify(code: string) {
    if (!target) return;
    setCodeErrorKey(undefined);
    // The second argument is the code; the first names the mailbox it came from, and the last is
    // the new address in both steps.
    const answer = await verifyEmailCode(confirmsCurrent ? email : target, code, target);
    // Leaves the stage and the field as they are, so the same code can be sent again.
    if (answer === 'failed') return;
    if (answer === 'refused') return setCodeErrorKey('screens:register.codeInvalid');
    // The first code was right but another is needed. Setting the flag changes the field's key and
    // address, and the next code comes through this same function.
    if (answer === 'halfway' && !confirmsCurrent) return setConfirmsCurrent(true);
    // Finished: everything is reset, so that the next opening starts with an empty form. The
    // password is cleared by dismiss.
    setTarget(undefined);
    setConfirmsCurrent(false);
    address.onChangeText('');
    dismiss();
  }

  // Uses the address already accepted and doesn't ask for the password again. The notice appears
  // only if the mailing succeeded.
  async function resend() {
    if (target && (await sendCodes(target))) notify({ messageKey: 'components.otpCode.resent' }, 'success');
  }

  // `target` alone decides between form and code field. Going back from the code field clears just
  // that, so the form reappears with what was typed.
  return (
    <Modal
      visible={visible}
      onDismiss={dismiss}
      scrollable
      aria-labelledby={titleId}
      className={styles.dialog}
    >
      <CustomText as="h2" variant="title" id={titleId} className={styles.title}>
        {t('components.settingsMenu.changeEmail')}
      </CustomText>
      <div className={`${dialogStyles.content} ${styles.content}`}>
        {target ? (
          <>
            {confirmsCurrent && (
              <CustomText as="p" role="status">
                {t('screens:settings.firstCodeAccepted')}
              </CustomText>
            )}
            <OtpCodeInput
              key={`${mails} ${confirmsCurrent}`}
              email={confirmsCurrent ? email : target}
              errorKey={codeErrorKey}
              loading={loading}
              onSubmit={(code) => run(() => verify(code))}
              onResend={() => run(resend)}
              onBack={() => setTarget(undefined)}
            />
          </>
        ) : (
          <>
            <CustomText as="p" variant="caption">
              {t('components.settingsMenu.changeEmailNote')}
            </CustomText>
            <PasswordField
              label={t('components.settingsMenu.confirmPassword')}
              value={password.value}
              errorKey={password.errorKey}
              onChangeText={password.onChangeText}
              readOnly={loading}
              autoFocus
              enterKeyHint="next"
              onSubmit={() => addressInput.current?.focus()}
            />
            <EmailField
              ref={addressInput}
              label={t('components.settingsMenu.newEmailAddress')}
              value={address.value}
              errorKey={address.errorKey}
              onChangeText={address.onChangeText}
              readOnly={loading}
              enterKeyHint="done"
              button={
                address.value && (
                  <IconButton
                    icon="window-close"
                    size={14}
                    accessibilityLabel={t('a11y.clearEmail')}
                    onPress={() => address.onChangeText('')}
                  />
                )
              }
              onSubmit={() => run(submit)}
            />
          </>
        )}
        <ActionRow>
          <Button mode="outlined" onPress={dismiss}>
            {t('buttons.cancel')}
          </Button>
          {!target && (
            <Button mode="contained" loading={loading} onPress={() => run(submit)}>
              {t('components.settingsMenu.go')}
            </Button>
          )}
        </ActionRow>
      </div>
    </Modal>
  );
}
