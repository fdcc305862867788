/** Whether the app may show notifications. Screens that use it refresh it when they come to the front. */
import { useIsFocused } from '@react-navigation/core';
import { useEffect, useSyncExternalStore } from 'react';
import { appState } from '@platform/appState';
import { notifications } from '@platform/notifications';
import { openSystemSettings } from '@platform/systemSettings';
import { notify } from '@app/lib/notices';
import { logNotificationPrompt } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { createSignal } from '@platform/signal';
import { registerPushToken } from './registration';

export interface NotificationPermissionState {
  readonly on: boolean;
  /** Off, and the system still lets the app ask. */
  readonly askable: boolean;
}

let snapshot: NotificationPermissionState | undefined;
/** The result of the last read while a component is watching. What changed before isn't announced as a change. */
let lastRead: boolean | undefined;
let lastKnown: boolean | undefined;
let users = 0;
let isReading = false;
let readAgain = false;
let isAsking = false;
const changed = createSignal();

/** Undefined before anybody has looked since the app started. */
export const lastKnownNotificationPermissionOn = (): boolean | undefined => lastKnown;

async function readNotificationPermission(): Promise<NotificationPermissionState> {
  const { granted, canAskAgain } = await notifications.permission();
  return { on: granted, askable: !granted && canAskAgain };
}

/** True when notifications may be shown now; asks the user only if they mayn't. */
export async function requestNotificationPermission(): Promise<boolean> {
  if ((await notifications.permission()).granted) return true;
  return (await notifications.request()).granted;
}

/** One read at a time, and one more for whatever happened meanwhile. */
export async function refreshNotificationPermission(): Promise<void> {
  if (isReading) {
    readAgain = true;
    return;
  }
  isReading = true;
  do {
    readAgain = false;
    // On an error the state that was known before still holds.
    const read = await readNotificationPermission().catch(() => undefined);
    if (read && users > 0) take(read);
  } while (readAgain);
  isReading = false;
}

function take({ on, askable }: NotificationPermissionState): void {
  if (on && lastRead === false) registerPushToken().catch(recordErrorOnce);
  lastRead = lastKnown = on;
  if (snapshot?.on === on && snapshot.askable === askable) return;
  snapshot = { on, askable };
  changed.emit();
}

/** Undefined until it has been read. */
export function useNotificationPermission(): NotificationPermissionState | undefined {
  const isFocused = useIsFocused();
  useEffect(() => {
    users++;
    const stop = appState.watch(() => {
      if (appState.current === 'active') void refreshNotificationPermission();
    });
    return () => {
      stop();
      if (--users === 0) snapshot = lastRead = undefined;
    };
  }, []);
  useEffect(() => {
    if (isFocused) void refreshNotificationPermission();
  }, [isFocused]);
  return useSyncExternalStore(changed.subscribe, () => snapshot);
}

/** Behind every control that turns notifications on: asks, or leads to where the user can. Never fails. */
export async function enableNotifications(
  source: 'settings' | 'settings_social' = 'settings',
): Promise<void> {
  if (!snapshot || isAsking) return;
  isAsking = true;
  try {
    if (!snapshot.askable) {
      if (!openSystemSettings())
        notify({ messageKey: 'screens:settings.notificationsInBrowser' }, 'info', { long: true });
      return;
    }
    const isGranted = await requestNotificationPermission();
    logNotificationPrompt(source, 'enable', isGranted ? 'granted' : 'not_granted');
    if (users > 0) await refreshNotificationPermission();
  } catch (error) {
    recordErrorOnce(error);
  } finally {
    isAsking = false;
  }
}
