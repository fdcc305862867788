/*
 * Takes a mailed code from the user and hands it to `onSubmit`. Each edit passes through
 * `normalizeOtpDigits` before it is stored, and `isCompleteOtp` decides whether the result can be
 * submitted. The caller answers through `loading`, which locks the field and the buttons, and
 * `errorKey`.
 */
import { useId, useState } from 'react';
import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { isCompleteOtp, normalizeOtpDigits } from './digits';
import styles from './OtpCodeInput.module.css';

interface Props {
  /** Where the code was mailed to. */
  email: string;
  /** The code to begin with, such as one that was refused. */
  initialCode?: string;
  /** The key of what is wrong with the code that was submitted last. */
  errorKey?: string;
  onSubmit: (code: string) => void;
  onResend?: () => void;
  onBack?: () => void;
  loading?: boolean;
}

/** Takes the code from a mail. What it proves is the caller's business. */
export function OtpCodeInput({
  email,
  initialCode = '',
  errorKey,
  onSubmit,
  onResend,
  onBack,
  loading = false,
}: Props) {
  const { t } = useTranslation();
  const [code, setCode] = useState(initialCode);
  // Begins as `initialCode`, so that the error of a code refused earlier shows at once.
  const [submittedCode, setSubmittedCode] = useState(initialCode);
  // The error belongs to one code: after 123456 is refused, typing a 7 hides the message, and
  // deleting it brings the message back.
  const error = errorKey && code === submittedCode ? t(errorKey) : '';
  const sentToId = useId();
  const canSubmit = isCompleteOtp(code) && !loading;

  // Also called from the field, where the button's `disabled` has no say, so the condition is
  // checked again.
  function submit() {
    if (!canSubmit) return;
    setSubmittedCode(code);
    onSubmit(code);
  }

  return (
    <div className={styles.step}>
      <CustomText as="p" id={sentToId} className={styles.sentTo}>
        {t('components.otpCode.sentTo', { email })}
      </CustomText>
      <TextField
        label={t('components.otpCode.label')}
        value={code}
        onChangeText={(text) => setCode(normalizeOtpDigits(text))}
        inputMode="numeric"
        autoComplete="one-time-code"
        enterKeyHint="done"
        dir="ltr"
        autoFocus
        readOnly={loading}
        error={error}
        aria-describedby={sentToId}
        onSubmit={submit}
      />
      <Button mode="contained" disabled={!canSubmit} loading={loading} onPress={submit}>
        {t('components.otpCode.verify')}
      </Button>
      {(onResend || onBack) && (
        <div className={styles.actions}>
          {onResend && (
            <Button disabled={loading} onPress={onResend}>
              {t('components.otpCode.resend')}
            </Button>
          )}
          {onBack && (
            <Button disabled={loading} onPress={onBack}>
              {t('buttons.back')}
            </Button>
          )}
        </div>
      )}
    </div>
  );
}
