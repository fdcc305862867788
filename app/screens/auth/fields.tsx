/** The fields of the sign-in screens, each with what is wrong with it below. */
import { useId, useState, type ComponentProps } from 'react';
import { IconButton } from '@app/components/IconButton';
import { CustomText } from '@app/components/Text';
import { TextField } from '@app/components/TextField';
import { EMAIL_MAX } from '@app/lib/auth/emailAddress';
import { useTranslation } from '@app/lib/i18n';
import { classNames } from '@app/utils/classNames';
import styles from './fields.module.css';

/** What is typed, and the key of what is wrong with it. */
export function useField(initial = '') {
  // `initial` counts on the first render only; a later change to it does not replace what was
  // typed.
  const [value, setValue] = useState(initial);
  const [errorKey, setErrorKey] = useState<string>();
  return {
    value,
    errorKey,
    setErrorKey,
    // Typing clears the error at once, as it was about the earlier text. Code that sets the text
    // and an error must therefore call `setErrorKey` last.
    onChangeText(text: string) {
      setValue(text);
      setErrorKey(undefined);
    },
  };
}

/**
 * `error` is left out because `Field` derives it from `errorKey`, so the red state and the message
 * cannot disagree.
 */
interface Props extends Omit<ComponentProps<typeof TextField>, 'error'> {
  errorKey: string | undefined;
}

/**
 * The message paragraph is rendered even when empty: `aria-describedby` then has a target, and a
 * screen reader can announce text that appears in an alert already on the page.
 */
function Field({ errorKey, className, ...rest }: Props) {
  const { t } = useTranslation();
  const errorId = useId();
  return (
    <div className={className}>
      <TextField
        {...rest}
        maxLength={EMAIL_MAX}
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        error={errorKey !== undefined}
        aria-describedby={errorId}
      />
      <CustomText as="p" variant="bodySmall" id={errorId} role="alert" className={styles.error}>
        {errorKey && t(errorKey)}
      </CustomText>
    </div>
  );
}

/**
 * Addresses run left to right even in a right-to-left language. The props come last, so a caller
 * can override these defaults.
 */
export const EmailField = (props: Props) => <Field type="email" autoComplete="email" dir="ltr" {...props} />;

/** Hidden until the user asks to see it. */
export function PasswordField({ isNew, ...props }: Props & { isNew?: boolean }) {
  // `isNew` tells password managers whether to offer a new password or fill in the saved one. It
  // is taken out of the props so that it does not reach the input.
  const { t } = useTranslation();
  // The icon shows the present state and the label what a press will do: while hidden, `eye-off`
  // goes with "show password".
  const [isHidden, setHidden] = useState(true);
  return (
    <div className={classNames(styles.field, styles.secret)}>
      <Field
        type={isHidden ? 'password' : 'text'}
        autoComplete={isNew ? 'new-password' : 'current-password'}
        enterKeyHint="done"
        {...props}
      />
      <IconButton
        icon={isHidden ? 'eye-off' : 'eye'}
        accessibilityLabel={t(isHidden ? 'a11y.showPassword' : 'a11y.hidePassword')}
        className={styles.eye}
        onPress={() => setHidden(!isHidden)}
      />
    </div>
  );
}
