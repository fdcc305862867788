/** Notifications of the device: whether the app may show any, showing one, and hearing that it was tapped. */
import { device, type ShownNotification } from '@platform/device';
import { launch } from '@platform/launch';

export type { ShownNotification };

export type TappedNotification = Pick<ShownNotification, 'id' | 'data'>;

interface NotificationAnswer {
  granted: boolean;
  /** The system still lets the app ask. */
  canAskAgain: boolean;
}

function read(): NotificationAnswer {
  const browser = globalThis.Notification?.permission ?? 'denied';
  const permission = device.facts.notifications ?? browser;
  return { granted: permission === 'granted', canAskAgain: permission === 'default' };
}

// Notifications outlive their page, so their taps go by way of the service worker.
globalThis.navigator?.serviceWorker?.addEventListener('message', ({ data }) => {
  if (data?.notification) device.send('notification', data.notification);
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
    // Only desktop browsers let a page create notifications without a service worker.
    new Notification(title, options).onclick = () => device.send('notification', { id, data });
  },

  /** The one that started the app, if one did. */
  first: launch.notification,

  /** Hears of every later tap; returns an unsubscribe function. */
  onTap: (listener: (tapped: TappedNotification) => void): (() => void) =>
    device.on('notification', listener),
};
