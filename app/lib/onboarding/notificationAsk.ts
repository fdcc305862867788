/** Whether the onboarding can ask for the permission to show notifications; null while that isn't known. */
import { notifications } from '@platform/notifications';

let askable: boolean | null = null;

export const getNotificationAskable = (): boolean | null => askable;

export const setNotificationAskable = (value: boolean): void => void (askable = value);

export function prefetchNotificationAskable(): void {
  notifications.permission().then(
    ({ granted, canAskAgain }) => setNotificationAskable(!granted && canAskAgain),
    // On an error it stays unknown, and the page asks anyway.
    () => {},
  );
}
