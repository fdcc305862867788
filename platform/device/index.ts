/**
 * What a phone reports by itself and a page can't find out. The drawn phone around the app and the tests drive it
 * through the page's global `device`; abilities read it here, each behind its own interface. On a real phone
 * nobody drives it, and every ability takes what the browser knows.
 */

import type { CameraSource } from '@platform/camera';
import { createSignal } from '@platform/signal';
import type { HomeScreen } from '@platform/widgetHost';

export interface Insets {
  top: number;
  bottom: number;
  left: number;
  right: number;
}

/** A fact that is undefined is not simulated, so the browser's own answer counts. */
export interface Facts {
  online?: boolean;
  appState?: 'active' | 'inactive' | 'background';
  keyboardHeight?: number;
  insets?: Insets;
  colorScheme?: 'light' | 'dark';
  orientation?: 'portrait' | 'landscape';
  /** Set by the app, and respected by whoever turns the phone. */
  orientationLock?: 'portrait';
  /** Opening an address in another app fails while this is true. */
  refusesAddresses?: boolean;
  /** Stands in for the browser's camera. */
  camera?: CameraSource;
  /** The version that the store offers; the installed one unless it is given. */
  storeVersion?: string;
  /** Whether the app may show notifications; "default" while the user hasn't been asked. */
  notifications?: NotificationPermission;
  /** How the phone knows its user; null for a phone that can't. */
  presence?: Presence | null;
  /** The address of whoever is still signed in to the app's older generation. */
  olderSignIn?: string;
  /** The parameters of the link that led to the store. */
  installReferrer?: string;
}

export interface Presence {
  kinds: readonly ('facialRecognition' | 'fingerprint' | 'iris')[];
  /** Whether a finger, a face or an eye has been shown to the phone. */
  isEnrolled: boolean;
  hasCode: boolean;
}

export interface ShownNotification {
  id: string;
  title?: string;
  body?: string;
  /** Handed back to the app when the notification is tapped. */
  data: unknown;
}

/** Why the user's presence was not proven. */
export type PresenceFailure = 'cancel' | 'lockout' | 'notEnrolled' | 'noHardware' | 'unknown';

/** The functions of the phone's system that the app can ask for. A browser does without, or has its own way. */
export interface System {
  /** Resolves with undefined once the user is verified, or with the reason for a failure. */
  provePresence?(prompt: { message: string; cancel: string }): Promise<PresenceFailure | undefined>;
  /** Resolves when the user has answered. The answer is in the fact `notifications`. */
  askForNotifications?(): Promise<void>;
  notify?(notification: ShownNotification): void;
  /** The app's own page in the settings of the system. */
  openSettings?(): void;
  /** The store's own question what the user thinks of the app. */
  askForReview?(): Promise<void>;
  homeScreen?: HomeScreen;
}

/** How this run of the app began. */
export interface Launch {
  /** The system had killed the app and now brings it back. */
  restored?: boolean;
  /** The link, widget or notification that started the app. */
  link?: string;
  /** The notification whose tap started the app. */
  notification?: Pick<ShownNotification, 'id' | 'data'>;
}

export interface Signals {
  /** The back button or gesture. */
  back: undefined;
  /** An address that another app, a widget or the system handed over. */
  link: string;
  /** A notification was tapped. */
  notification: Pick<ShownNotification, 'id' | 'data'>;
}

/** The state that has to be known before the app's first line runs. */
export interface DeviceAtStart {
  readonly facts?: Facts;
  readonly launch?: Launch;
  readonly system?: System;
  /** Called once the page's `device` is there to be driven. */
  started?(): void;
}

/** A listener that returns true has used the signal. */
type Listener<Value> = (value: Value) => unknown;

// In a frame, the surrounding page controls the device, since it survives reloads of the app. In a frame of another
// origin `frameElement` is null, and nobody controls it.
const driver: Pick<Window, 'deviceAtStart'> = globalThis.frameElement ? parent : globalThis;

const facts: Facts = { ...driver.deviceAtStart?.facts };
const changed = createSignal();
const listeners: { [Name in keyof Signals]: Set<Listener<Signals[Name]>> } = {
  back: new Set(),
  link: new Set(),
  notification: new Set(),
};
let earlyLinks: string[] = [];

export const device = {
  facts: facts as Readonly<Facts>,
  launch: { ...driver.deviceAtStart?.launch } as Readonly<Launch>,

  get system(): System | undefined {
    return driver.deviceAtStart?.system;
  },

  change(changes: Facts): void {
    Object.assign(facts, changes);
    changed.emit();
  },

  /** Calls the watcher after every change; returns an unsubscribe function. */
  watch: changed.subscribe,

  /** True when a listener has used the signal. A link that comes before anyone listens waits for the first who does. */
  send<Name extends keyof Signals>(name: Name, value: Signals[Name]): boolean {
    if (name === 'link' && listeners.link.size === 0) earlyLinks.push(value as string);
    return [...listeners[name]].map((listener) => listener(value)).includes(true);
  },

  on<Name extends keyof Signals>(name: Name, listener: Listener<Signals[Name]>): () => void {
    listeners[name].add(listener);
    // Delivered in a microtask, so that listeners which are added in the same step get the links too.
    if (name === 'link' && earlyLinks.length > 0) queueMicrotask(deliverEarlyLinks);
    return () => void listeners[name].delete(listener);
  },
};

function deliverEarlyLinks() {
  const links = earlyLinks;
  earlyLinks = [];
  for (const link of links) device.send('link', link);
}

interface Observed<Value> {
  readonly value: Value;
  /** Calls the watcher whenever the value has become another; returns an unsubscribe function. */
  watch(watcher: () => void): () => void;
}

/**
 * A value of the device that can be watched. `read` gets it from the device's facts or else from the browser, and
 * `listen` subscribes to the browser's changes. `read` receives the previous value, and returns that very object if
 * nothing in it has changed.
 */
export function observeDevice<Value>(
  read: (known?: Value) => Value,
  listen: (changed: () => void) => void,
): Observed<Value> {
  let value = read();
  const moved = createSignal();
  const readAgain = () => {
    const known = value;
    value = read(known);
    if (value !== known) moved.emit();
  };
  device.watch(readAgain);
  listen(readAgain);
  return {
    get value() {
      return value;
    },
    watch: moved.subscribe,
  };
}

declare global {
  var device: typeof import('./index').device;
  var deviceAtStart: Window['deviceAtStart'];
  interface Window {
    /** Set by the drawn phone, or by a test's start script, for the apps that start after it. */
    deviceAtStart?: DeviceAtStart;
  }
}

globalThis.device = device;
driver.deviceAtStart?.started?.();
