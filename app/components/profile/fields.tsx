/** The fields of the sign-in screens, each with what is wrong with it below. */
import { useState, type ComponentProps } from 'react';
import { IconButton } from '@app/components/ui/IconButton';
import { TextField } from '@app/components/ui/TextField';
import { EMAIL_MAX } from '@app/lib/auth/emailAddress';
import { useTranslation } from '@app/lib/i18n';

/** The state of a text field: its text, and the key of the message about its fault. */
export function useField(initial = '') {
  const [value, setValue] = useState(initial);
  const [errorKey, setErrorKey] = useState<string>();
  return {
    value,
    errorKey,
    setErrorKey,
    onChangeText(text: string) {
      setValue(text);
      setErrorKey(undefined);
    },
  };
}

interface Props extends Omit<ComponentProps<typeof TextField>, 'error'> {
  errorKey: string | undefined;
}

function Field({ errorKey, ...rest }: Props) {
  const { t } = useTranslation();
  return (
    <TextField
      maxLength={EMAIL_MAX}
      {...rest}
      autoCapitalize="none"
      autoCorrect="off"
      spellCheck={false}
      error={errorKey && t(errorKey)}
    />
  );
}

export const EmailField = (props: Props) => <Field type="email" autoComplete="email" dir="ltr" {...props} />;

/** Hidden until the user asks to see it. */
export function PasswordField({ isNew, ...props }: Props & { isNew?: boolean }) {
  const { t } = useTranslation();
  const [isHidden, setHidden] = useState(true);
  return (
    <Field
      type={isHidden ? 'password' : 'text'}
      autoComplete={isNew ? 'new-password' : 'current-password'}
      enterKeyHint="done"
      button={
        <IconButton
          icon={isHidden ? 'eye-off' : 'eye'}
          accessibilityLabel={t(isHidden ? 'a11y.showPassword' : 'a11y.hidePassword')}
          onPress={() => setHidden(!isHidden)}
        />
      }
      {...props}
    />
  );
}
