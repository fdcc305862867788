/**
 * Tells the backend which of its users this device belongs to, for the notices that it sends. Registrations and
 * withdrawals go out one after the other: answered in another order, a late registration would outlive the sign-out.
 */
import { deviceInfo } from '@platform/deviceInfo';
import { keyValueStore } from '@platform/keyValue';
import { pushToken } from '@platform/push';
import { i18n } from '@app/lib/i18n';
import { supabase } from '@app/lib/supabase';
import { getCurrentVersion } from '@app/services/appVersion';
import { sessionUserId } from '@app/services/profile';
import { recordErrorOnce } from '@app/utils/logs';
import { readStoredJson } from '@app/utils/storedJson';
import { object, text, textOrNull } from '@app/utils/validation';
import { createSignal } from '@platform/signal';

export const PUSH_REGISTRATION_KEY = 'push.registration';

export interface PushRegistration {
  readonly token: string;
  /** As the backend wrote it. */
  readonly registeredAt: string;
  readonly language: string | null;
}

const values = keyValueStore();

const registration = object<PushRegistration>({ token: text, registeredAt: text, language: textOrNull });

export const keptRegistration = (): PushRegistration | undefined =>
  readStoredJson(PUSH_REGISTRATION_KEY, registration) ?? undefined;

let queue: Promise<void> = Promise.resolve();

/** Runs the steps one after the other, however each ends. */
const enqueue = (step: () => Promise<void>): Promise<void> =>
  (queue = queue.then(step).catch(recordErrorOnce));

export const registerPushToken = (): Promise<void> => enqueue(register);
export const unregisterPushToken = (): Promise<void> => enqueue(withdraw);

const currentLanguage = (): string | null => i18n.language || null;

async function register(): Promise<void> {
  const userId = await sessionUserId();
  if (!userId) return;
  const token = pushToken();
  const { locale, timeZone } = Intl.DateTimeFormat().resolvedOptions();
  const language = currentLanguage();
  const client = await supabase();
  const { data, error, status } = await client.rpc('register_push_token', {
    p_token: token,
    p_platform: 'android',
    p_app_version: getCurrentVersion(),
    p_device_model: deviceInfo.model,
    p_os_version: deviceInfo.systemVersion,
    p_locale: locale,
    p_timezone: timeZone,
    p_language: language,
    p_social: true,
  });
  if (error) {
    if (status !== 0) recordErrorOnce(error);
    return;
  }
  if (typeof data !== 'string') return;
  values.set(PUSH_REGISTRATION_KEY, JSON.stringify({ token, registeredAt: data, language }));
  registered.emit();
  // The user has signed out while it was on its way.
  if ((await sessionUserId()) !== userId) await withdraw();
}

async function withdraw(): Promise<void> {
  const kept = keptRegistration();
  if (!kept) return;
  const client = await supabase();
  const { error, status } = await client.rpc('unregister_push_token', {
    p_token: kept.token,
    p_registered_at: kept.registeredAt,
  });
  if (!error) values.remove(PUSH_REGISTRATION_KEY);
  else if (status !== 0) recordErrorOnce(error);
}

const registered = createSignal();

/** Hears when the device has been registered; returns an unsubscribe function. */
export const onPushRegistered = registered.subscribe;

/** Retries to unregister the device, which a sign-out without a network couldn't do. */
export function retryPendingUnregister(isLoggedIn: boolean): void {
  if (!isLoggedIn && keptRegistration()) void unregisterPushToken();
}

let isFollowing = false;
let followAgain = false;

/** Notices come in the language that the app speaks; returns an unsubscribe function. */
export function watchPushLanguage(): () => void {
  i18n.on('languageChanged', followLanguage);
  followLanguage();
  return () => i18n.off('languageChanged', followLanguage);
}

function followLanguage(): void {
  const kept = keptRegistration();
  if (!kept || kept.language === currentLanguage()) return;
  if (isFollowing) {
    followAgain = true;
    return;
  }
  isFollowing = true;
  void registerPushToken().finally(() => {
    isFollowing = false;
    if (!followAgain) return;
    followAgain = false;
    followLanguage();
  });
}
