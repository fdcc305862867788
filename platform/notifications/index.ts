/** Notifications of the device: whether the app may show any, showing one, and hearing that it was tapped. */
import { device, type ShownNotification } from '@platform/device';
import { launch } from '@platform/launch';

export type { ShownNotification };

export type TappedNotification = Pick<ShownNotification, 'id' | 'data'>;

export interface NotificationAnswer {
  granted: boolean;
  /** The system still lets the app ask. */
  canAskAgain: boolean;
}

function read(): NotificationAnswer {
  const browser = globalThis.Notification?.permission ?? 'denied';
  const permission = device.facts.notifications ?? browser;
  return { granted: permission === 'granted', canAskAgain: permission === 'default' };
}

const listeners = new Set<(tapped: TappedNotification) => void>();
const tell = (tapped: TappedNotification) => [...listeners].forEach((listener) => listener(tapped));

device.on('notification', tell);
// Notifications outlive their page, so their taps go by way of the service worker.
globalThis.navigator?.serviceWorker?.addEventListener('message', ({ data }) => {
  if (data?.notification) tell(data.notification);
});

export const notifications = {
  permission: async (): Promise<NotificationAnswer> => read(),

  /** Asks the user, where the system lets the app ask. Call it from a tap. */
  async request(): Promise<NotificationAnswer> {
    if (device.system?.askForNotifications) await device.system.askForNotifications();
    else if (read().canAskAgain) await Notification.requestPermission();
    return read();
  },

  async show(notification: ShownNotification): Promise<void> {
    if (device.system?.notify) return device.system.notify(notification);
    if (!read().granted) return;
    const { id, title = '', body = '', data } = notification;
    const options = { body, data, tag: id, icon: '/icon.svg' };
    const worker = await navigator.serviceWorker?.getRegistration();
    if (worker?.active) return worker.showNotification(title, options);
    // Only desks let a page do it by itself.
    new Notification(title, options).onclick = () => tell({ id, data });
  },

  /** The one that started the app, if one did. */
  first: launch.notification,

  /** Hears of every later tap; returns an unsubscribe function. */
  onTap(listener: (tapped: TappedNotification) => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};
