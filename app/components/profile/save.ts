/**
 * Brings an edited name or photo to the account and then to the screens. Answers may take long: when somebody else has
 * signed in by then, they keep their own and hear nothing of it.
 */
import { syncUserData } from '@app/actions/collectionActions';
import { updatePhotoURL, updateUserInfo } from '@app/actions/loginActions';
import { notify } from '@app/lib/notices';
import { resolveStoredImageUrl } from '@app/lib/storedImage';
import { updateUsername, uploadAvatar } from '@app/services/profile';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

export type UsernameError = 'min_chars' | 'taken' | 'not_allowed';

export const currentUser = () => store.getState().loginReducer.uid;

/** True once the name is the account's; otherwise what is wrong with it, or false after a notice. */
export async function saveUsername(username: string): Promise<boolean | UsernameError> {
  const userId = currentUser();
  const answer = await updateUsername(username);
  if (currentUser() !== userId) return false;
  switch (answer.kind) {
    case 'ok':
      notify({ messageKey: 'components.usernameChangeModal.usernameUpdated' }, 'success');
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

/** Never rejects: a failure is shown to the user as a notice. */
export async function savePhoto(uid: string, photo: File): Promise<void> {
  try {
    const stored = await uploadAvatar(uid, photo);
    if (uid === currentUser())
      store.dispatch(updatePhotoURL({ photoURL: resolveStoredImageUrl(stored) ?? '' }));
  } catch (error) {
    recordErrorOnce(error);
    if (uid === currentUser()) notify({ messageKey: 'toasts:authErrors.generic' }, 'error');
  }
}
