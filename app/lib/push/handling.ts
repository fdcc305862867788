/** Shows what the backend has to tell, and opens what a tap on it stands for. */
import { appState } from '@platform/appState';
import { keyValueStore } from '@platform/keyValue';
import { notifications, type TappedNotification } from '@platform/notifications';
import { listenToPush } from '@platform/push';
import { SUPABASE_KEY, SUPABASE_URL } from '@app/config/backend';
import { navigateOrHold, signedInUserId } from '@app/lib/biometricLock';
import { afterOnboarding } from '@app/lib/onboarding/state';
import type { RootParams } from '@app/navigation/routes';
import { recordErrorOnce } from '@app/utils/logs';
import { destinationOf, type NotificationData } from './destination';
import {
  keptRegistration,
  onPushRegistered,
  retryPendingUnregister,
  watchPushLanguage,
} from './registration';

export const PENDING_NOTIFICATION_PRESS_KEY = 'notifications.pendingPress';
/** A tap that could open nothing is tried again for so long. */
const PRESS_KEPT_MS = 21_600_000;

interface PushMessage {
  notification?: { title?: string; body?: string };
  data?: object;
}

const values = keyValueStore();

/**
 * There is one slot, so a newer tap replaces the one that waits. `consumePendingPress` measures
 * the age from `ts`.
 */
const keepPress = (data: unknown) =>
  values.set(PENDING_NOTIFICATION_PRESS_KEY, JSON.stringify({ data, ts: Date.now() }));

export function navigateFromNotificationData(
  data: Partial<NotificationData> | null | undefined,
): 'invalid' | 'navigated' | 'held' | 'failed' {
  const destination = destinationOf(data, signedInUserId());
  if (!destination) return 'invalid';
  const { name, params } = destination as { name: keyof RootParams; params?: never };
  // The tap is handed over as a callback, so that `navigateOrHold` can have it kept without
  // knowing the store.
  return navigateOrHold(name, params, () => keepPress(data));
}

/**
 * An invalid tap leaves the store alone, so that `startNotifications` can still turn to an older
 * one. A failed tap is kept for the next attempt; any other outcome drops whatever was waiting,
 * since the user has moved on to this tap.
 */
function press(data: unknown): 'invalid' | 'done' {
  const outcome = navigateFromNotificationData(data as NotificationData);
  if (outcome === 'invalid') return outcome;
  if (outcome === 'failed') keepPress(data);
  else values.remove(PENDING_NOTIFICATION_PRESS_KEY);
  return 'done';
}

export function consumePendingPress(): void {
  const kept = values.getText(PENDING_NOTIFICATION_PRESS_KEY);
  if (!kept) return;
  let data: unknown;
  try {
    const { ts, data: known } = JSON.parse(kept) as { ts?: unknown; data?: unknown };
    // `data` stays undefined when the entry is too old, has no numeric `ts` or can't be parsed. It
    // then counts as invalid below and is removed, so a broken entry isn't read again at every
    // return to the app.
    if (typeof ts === 'number' && Date.now() - ts <= PRESS_KEPT_MS) data = known;
  } catch (error) {
    recordErrorOnce(error);
  }
  const outcome = data instanceof Object ? navigateFromNotificationData(data) : 'invalid';
  // After a failure the entry isn't rewritten here and keeps its first `ts`, so repeated attempts
  // don't prolong its six hours.
  if (outcome !== 'failed') values.remove(PENDING_NOTIFICATION_PRESS_KEY);
}

let lastTapped: string | undefined;

function handleTap({ id, data }: TappedNotification) {
  // Skips a tap that is reported twice in a row. The id is kept outside `startNotifications`, so
  // it also holds after a restart of the listeners.
  if (id === lastTapped) return;
  lastTapped = id;
  press(data);
}

function show(message: unknown) {
  const { notification, data = {} } = message as PushMessage;
  // A fresh id for each message keeps one from taking the place of another. `data` travels along
  // because a tap gives it back to `handleTap`.
  notifications.show({ id: crypto.randomUUID(), ...notification, data }).catch(recordErrorOnce);
}

/** Listens for as long as the device is registered and there is a way to show what comes. */
function listen(): () => void {
  let stop: (() => void) | undefined;
  async function begin() {
    const { granted } = await notifications.permission();
    const token = keptRegistration()?.token;
    // `stop` also tells that listening has begun. It is checked after the last `await`, so of two
    // overlapping calls only one opens a connection.
    if (stop || !granted || !token) return;
    const address = `${SUPABASE_URL}/push/v1/messages?token=${encodeURIComponent(token)}`;
    stop = listenToPush(address, { apikey: SUPABASE_KEY }, show);
  }
  // A device without a token yet begins to listen once its registration has succeeded.
  const forget = onPushRegistered(() => void begin());
  void begin();
  return () => {
    forget();
    stop?.();
  };
}

export function startNotifications(isLoggedIn: boolean): () => void {
  const stops = [
    listen(),
    watchPushLanguage(),
    notifications.onTap((tapped) => afterOnboarding(() => handleTap(tapped))),
    appState.watch(() => {
      if (appState.current === 'active') consumePendingPress();
    }),
  ];
  retryPendingUnregister(isLoggedIn);
  const { first } = notifications;
  afterOnboarding(() => {
    // The tap in `first` goes before a kept one, which gets its turn only if there is no such tap
    // or it leads nowhere.
    if (!first || press(first.data) === 'invalid') consumePendingPress();
  });
  return () => stops.forEach((stop) => stop());
}
