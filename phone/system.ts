/** The drawn phone's operating system: what it does at the app's request, and the notifications that it shows. */
import type { PresenceFailure, ShownNotification, System } from '@platform/device';
import type { HomeScreen } from '@platform/widgetHost';
import type { Ask } from './questions';

interface Options {
  /** Where the notifications are drawn. */
  place: HTMLElement;
  ask: Ask;
  homeScreen: HomeScreen;
  hasFingerprint(): boolean;
  allowNotifications(allowed: boolean): void;
  openSettings(): void;
  open(notification: ShownNotification): void;
}

const WRONG_FINGERS = 3;

export function createSystem(options: Options): System {
  const { place, ask } = options;
  const shade = document.createElement('div');
  shade.className = 'shade';
  place.append(shade);
  // Shared by all prompts, and kept when one is cancelled: after two wrong fingers and a cancel, a
  // single wrong finger in the next prompt locks out. Only a right finger or the code sets it back
  // to 0.
  let wrongFingers = 0;

  async function provePresence(
    { message, cancel }: { message: string; cancel: string },
    note = '',
  ): Promise<PresenceFailure | undefined> {
    // Worked out again for each attempt. Once the count is at the limit, later prompts offer just
    // the code and cancelling, until the code resets the count.
    const takesFinger = options.hasFingerprint() && wrongFingers < WRONG_FINGERS;
    const answer = await ask(note || message, {
      ...(takesFinger && { finger: 'Touch the sensor', other: 'Touch it with a wrong finger' }),
      code: 'Type in the code',
      cancel,
    });
    if (answer === 'cancel') return 'cancel';
    if (answer !== 'other') {
      wrongFingers = 0;
      return undefined;
    }
    // Counts first, then compares: wrong fingers one and two make 1 and 2, which ask again with
    // the note in place of the message; the third makes 3 and ends in a lockout.
    return ++wrongFingers < WRONG_FINGERS
      ? provePresence({ message, cancel }, 'Not recognised. Try again.')
      : 'lockout';
  }

  function notify(notification: ShownNotification) {
    const entry = document.createElement('div');
    const open = document.createElement('button');
    const title = document.createElement('strong');
    title.textContent = notification.title || 'Varnelle';
    open.append(title, notification.body ?? '');
    open.addEventListener('click', () => {
      // Opening a notification also takes it out of the shade, so it can be opened only once.
      entry.remove();
      options.open(notification);
    });
    const dismiss = document.createElement('button');
    dismiss.textContent = '×';
    dismiss.ariaLabel = 'Dismiss';
    dismiss.addEventListener('click', () => entry.remove());
    entry.append(open, dismiss);
    // Puts the newest notification on top.
    shade.prepend(entry);
  }

  return {
    provePresence: (prompt) => provePresence(prompt),
    async askForNotifications() {
      const answer = await ask('Allow Varnelle to send you notifications?', {
        allow: 'Allow',
        refuse: "Don't allow",
      });
      // A refusal is passed on too, since the phone stores it and then reports 'denied' instead of
      // 'default'.
      options.allowNotifications(answer === 'allow');
    },
    notify,
    openSettings: options.openSettings,
    homeScreen: options.homeScreen,
    async askForReview() {
      await ask('Do you like Varnelle? The store would take a rating here.', {
        rate: '★★★★★',
        later: 'Not now',
      });
    },
  };
}
