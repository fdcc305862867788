import { useRef, useState } from 'react';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import { saveUsername, type UsernameError } from './save';

export const USERNAME_MAX = 30;
const USERNAME_MIN = 5;

const ERRORS: Record<UsernameError, string> = {
  min_chars: 'components.usernameChangeModal.minChars',
  taken: 'components.usernameChangeModal.usernameTaken',
  not_allowed: 'components.usernameChangeModal.usernameNotAllowed',
};

/** The signed-in user's name while it is edited. */
export function useUsernameForm() {
  const { t } = useTranslation();
  const stored = useAppState(({ loginReducer }) => loginReducer.username);
  const [value, setText] = useState(stored);
  const [errorCode, setErrorCode] = useState<UsernameError>();
  const [saving, setSaving] = useState(false);
  const isSaving = useRef(false);

  /** Resolves to true when there is nothing left to edit. */
  async function submit(): Promise<boolean> {
    if (isSaving.current) return false;
    if (value.length < USERNAME_MIN) {
      setErrorCode('min_chars');
      return false;
    }
    if (value === stored) return true;
    isSaving.current = true;
    setSaving(true);
    try {
      const refusal = await saveUsername(value);
      if (typeof refusal === 'string') setErrorCode(refusal);
      return refusal === true;
    } finally {
      isSaving.current = false;
      setSaving(false);
    }
  }

  return {
    value,
    /** Leaves out what no name may hold. */
    setValue(text: string) {
      setText(text.replace(/[^A-Za-z0-9_-]/g, ''));
      setErrorCode(undefined);
    },
    /** Empty while there is nothing to complain about. */
    errorMessage: errorCode ? t(ERRORS[errorCode]) : '',
    isChanged: value !== stored,
    saving,
    submit,
  };
}
