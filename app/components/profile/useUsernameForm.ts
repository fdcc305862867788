import { useRef, useState } from 'react';
import { syncUserData } from '@app/actions/collectionActions';
import { updateUserInfo } from '@app/actions/loginActions';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { updateUsername } from '@app/services/profile';
import { store } from '@app/store/handle';
import { useAppState } from '@app/store/useAppState';

export const USERNAME_MAX = 30;
const USERNAME_MIN = 5;

const ERRORS = {
  min_chars: 'components.usernameChangeModal.minChars',
  taken: 'components.usernameChangeModal.usernameTaken',
  not_allowed: 'components.usernameChangeModal.usernameNotAllowed',
};

type ErrorCode = keyof typeof ERRORS;

/** The signed-in user's name while it is edited. */
export function useUsernameForm() {
  const { t } = useTranslation();
  const stored = useAppState(({ loginReducer }) => loginReducer.username);
  const [value, setText] = useState(stored);
  const [errorCode, setErrorCode] = useState<ErrorCode>();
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
    saving,
    submit,
  };
}

/** True once the name is the account's; otherwise what is wrong with it, or false after a notice. */
async function saveUsername(username: string): Promise<boolean | ErrorCode> {
  const currentUser = () => store.getState().loginReducer.uid;
  const userId = currentUser();
  const answer = await updateUsername(username);
  // Somebody else may have signed in meanwhile, whom this is no concern of.
  if (currentUser() !== userId) return false;
  switch (answer.kind) {
    case 'ok':
      notify({ messageKey: 'common:components.usernameChangeModal.usernameUpdated' }, 'success');
      store.dispatch(updateUserInfo('username', answer.username));
      store.dispatch(syncUserData('container'));
      return true;
    case 'invalid':
      return 'min_chars';
    case 'error':
      notify({ messageKey: answer.messageKey }, 'error');
      return false;
    default:
      return answer.kind;
  }
}
