/** Whether the user has the app before them. A browser knows "active" and "background"; a phone has "inactive" too. */
import { device, observeDevice, type Facts } from '@platform/device';

export type AppState = NonNullable<Facts['appState']>;

// A page that is left or frozen may not have been told yet that it is hidden.
let left = false;

const state = observeDevice<AppState>(
  () => device.facts.appState ?? (left || document.hidden ? 'background' : 'active'),
  (changed) => {
    const follow = (target: EventTarget, type: string, leaves: boolean) =>
      target.addEventListener(type, () => {
        left = leaves;
        changed();
      });
    follow(window, 'pagehide', true);
    follow(window, 'pageshow', false);
    follow(document, 'freeze', true);
    follow(document, 'resume', false);
    document.addEventListener('visibilitychange', changed);
  },
);

export const appState = {
  get current() {
    return state.value;
  },

  /** Calls the watcher after every change; returns an unsubscribe function. */
  watch: state.watch,
};
