import { whenIdle } from '@platform/idle';
import { collectionLoading } from '@app/actions/loginActions';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

/** Keeps the app's user and the backend's session in step, from the first idle moment on. */
export function followSession(): () => void {
  if (store.getState().loginReducer.collectionLoading) store.dispatch(collectionLoading(false));
  let isOver = false;
  let stop: (() => void) | undefined;
  const cancel = whenIdle(async () => {
    try {
      const { startAuthSession } = await import('@app/lib/auth/authSession');
      if (!isOver) stop = await startAuthSession();
      if (isOver) stop?.();
    } catch (error) {
      recordErrorOnce(error);
    }
  }, 500);
  return () => {
    isOver = true;
    cancel();
    stop?.();
  };
}
