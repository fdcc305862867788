/**
 * Whether the app is locked, and for whom it locks at all. An armed lock closes when the app starts and when it comes
 * back after a while; only the lock screen opens it.
 */
import { recordErrorOnce } from '@app/utils/logs';
import { keyValueStore } from '@platform/keyValue';
import { useSyncExternalStore } from 'react';
import { createSignal } from '@platform/signal';
import type { SensorType } from './sensors';

/** The app locks when it was in the background for this long. */
export const LOCK_AFTER_BACKGROUND_MS = 900_000;

export interface BiometricLockState {
  /** The users of this device who want the lock. */
  readonly enabledByUserId: Readonly<Record<string, true>>;
  /** How the device recognises its user, as last heard. */
  readonly sensorType: SensorType | null;
  readonly isLocked: boolean;
  readonly appHidden: boolean;
  /** Dialogs of the system that have taken the foreground for a moment. */
  readonly osHandoffCount: number;
  /** How often the app has come back to the foreground. */
  readonly resumeEpoch: number;
  /** Milliseconds since the epoch, from leaving until coming back. */
  readonly lastBackgroundedAt: number | null;
}

const USERS_KEY = 'biometricLock.enabledByUserId';
const SENSOR_KEY = 'biometricLock.sensorType';
const SENSOR_TYPES: readonly unknown[] = [
  'faceId',
  'fingerprint',
  'iris',
  'biometric',
] satisfies SensorType[];

const OPEN = { isLocked: false, appHidden: false, osHandoffCount: 0, lastBackgroundedAt: null };

let state: BiometricLockState | undefined;
const changed = createSignal();
let waiters: ((unlocked: boolean) => void)[] = [];

export const getLockState = (): BiometricLockState =>
  (state ??= { ...OPEN, resumeEpoch: 0, enabledByUserId: readUsers(), sensorType: readSensor() });

function readUsers(): BiometricLockState['enabledByUserId'] {
  try {
    const stored: unknown = JSON.parse(keyValueStore().getText(USERS_KEY) || '{}');
    if (!(stored instanceof Object) || Array.isArray(stored)) return {};
    return Object.fromEntries(
      Object.entries(stored).flatMap(([id, on]) => (on === true ? [[id, true as const]] : [])),
    );
  } catch (error) {
    recordErrorOnce(error);
    return {};
  }
}

function readSensor(): SensorType | null {
  const stored = keyValueStore().getText(SENSOR_KEY);
  return SENSOR_TYPES.includes(stored) ? (stored as SensorType) : null;
}

function change(changes: Partial<BiometricLockState>) {
  state = { ...getLockState(), ...changes };
  changed.emit();
}

/** Calls the listener after every change; returns an unsubscribe function. */
export const subscribeLock = changed.subscribe;

export const useBiometricLockState = <Selected>(
  selector: (state: BiometricLockState) => Selected,
): Selected => useSyncExternalStore(subscribeLock, () => selector(getLockState()));

export const isEnabledFor = (userId: string | null | undefined): boolean =>
  Boolean(userId) && Object.hasOwn(getLockState().enabledByUserId, userId!);

export const enabledUserIds = (): string[] => Object.keys(getLockState().enabledByUserId);

export function enable(userId: string): void {
  setUsers({ ...getLockState().enabledByUserId, [userId]: true });
}

export function disable(userId: string): void {
  if (!isEnabledFor(userId)) return;
  const { [userId]: _, ...others } = getLockState().enabledByUserId;
  setUsers(others);
}

function setUsers(enabledByUserId: BiometricLockState['enabledByUserId']) {
  keyValueStore().set(USERS_KEY, JSON.stringify(enabledByUserId));
  change({ enabledByUserId });
}

export function setSensorType(sensorType: SensorType | null): void {
  if (sensorType === getLockState().sensorType) return;
  if (sensorType === null) keyValueStore().remove(SENSOR_KEY);
  else keyValueStore().set(SENSOR_KEY, sensorType);
  change({ sensorType });
}

export const lock = (): void => change({ isLocked: true });

export function unlock(): void {
  change({ isLocked: false });
  endWaiting(true);
}

/** Resets the lock when the user changes, so that nothing of the last one's stays. */
export function resetTransient(): void {
  change(OPEN);
  endWaiting(false);
}

/** True once the lock is open, at once if it is; false when the user has gone before opening it. */
export const waitForUnlock = (): Promise<boolean> =>
  getLockState().isLocked ? new Promise((resolve) => waiters.push(resolve)) : Promise.resolve(true);

function endWaiting(unlocked: boolean) {
  const waiting = waiters;
  waiters = [];
  for (const resolve of waiting) resolve(unlocked);
}

/**
 * Locks the app on its return from the background, when it was away too long, and never on the way out. `timeAway` in
 * milliseconds is the device's own measure, where it has one.
 */
export function handleAppStateChange(
  appState: 'active' | 'inactive' | 'background',
  armed: boolean,
  timeAway?: number | null,
): void {
  const { isLocked, lastBackgroundedAt, resumeEpoch } = getLockState();
  if (appState !== 'active') {
    const leaves = appState === 'background' && lastBackgroundedAt === null;
    change({ appHidden: true, lastBackgroundedAt: leaves ? Date.now() : lastBackgroundedAt });
    return;
  }
  const away = timeAway ?? (lastBackgroundedAt === null ? 0 : Date.now() - lastBackgroundedAt);
  change({
    isLocked: isLocked || (armed && away >= LOCK_AFTER_BACKGROUND_MS),
    appHidden: false,
    lastBackgroundedAt: null,
    resumeEpoch: resumeEpoch + 1,
  });
}

export const acquireOsHandoff = (): void => change({ osHandoffCount: getLockState().osHandoffCount + 1 });
export const releaseOsHandoff = (): void =>
  change({ osHandoffCount: Math.max(0, getLockState().osHandoffCount - 1) });

/** For work during which a dialog of the system covers the app. */
export async function withOsHandoff<Result>(work: () => Promise<Result>): Promise<Result> {
  acquireOsHandoff();
  try {
    return await work();
  } finally {
    releaseOsHandoff();
  }
}
