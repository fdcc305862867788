/** Whether the first run has a reason to ask for notifications; null while nobody knows. */
import { notifications } from '@platform/notifications';

let askable: boolean | null = null;

export const getNotificationAskable = (): boolean | null => askable;

export const setNotificationAskable = (value: boolean): void => void (askable = value);

export function prefetchNotificationAskable(): void {
  notifications.permission().then(
    ({ granted, canAskAgain }) => setNotificationAskable(!granted && canAskAgain),
    // The page then asks anyway.
    () => {},
  );
}
