/** What the phone's system shows above the app: its own questions, and the notifications. */
import type { PresenceFailure, ShownNotification, System } from '@platform/device';

interface Options {
  /** Where both are drawn. */
  place: HTMLElement;
  hasFingerprint(): boolean;
  allowNotifications(allowed: boolean): void;
  openSettings(): void;
  open(notification: ShownNotification): void;
}

const WRONG_FINGERS = 3;

export function createSystem(options: Options): System {
  const { place } = options;
  const question = document.createElement('dialog');
  // Itself, and none of its answers, has the focus when it opens.
  question.autofocus = true;
  const shade = document.createElement('div');
  shade.className = 'shade';
  place.append(question, shade);
  let waiting: Promise<unknown> = Promise.resolve();
  let wrongFingers = 0;

  /** One question at a time; answers the name of the choice. */
  function ask<Choice extends string>(
    text: string,
    choices: Partial<Record<Choice, string>>,
  ): Promise<Choice> {
    const answer = waiting.then(
      () =>
        new Promise<Choice>((resolve) => {
          const words = document.createElement('p');
          words.textContent = text;
          const buttons = Object.entries<string>(choices as Record<Choice, string>).map(([choice, label]) => {
            const button = document.createElement('button');
            button.textContent = label;
            button.addEventListener('click', () => {
              question.close();
              resolve(choice as Choice);
            });
            return button;
          });
          question.replaceChildren(words, ...buttons);
          question.show();
        }),
    );
    waiting = answer;
    return answer;
  }
  question.addEventListener('cancel', (event) => event.preventDefault());

  async function provePresence(
    { message, cancel }: { message: string; cancel: string },
    note = '',
  ): Promise<PresenceFailure | undefined> {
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
      entry.remove();
      options.open(notification);
    });
    const dismiss = document.createElement('button');
    dismiss.textContent = '×';
    dismiss.ariaLabel = 'Dismiss';
    dismiss.addEventListener('click', () => entry.remove());
    entry.append(open, dismiss);
    shade.prepend(entry);
  }

  return {
    provePresence: (prompt) => provePresence(prompt),
    async askForNotifications() {
      const answer = await ask('Allow Varnelle to send you notifications?', {
        allow: 'Allow',
        refuse: "Don't allow",
      });
      options.allowNotifications(answer === 'allow');
    },
    notify,
    openSettings: options.openSettings,
    async askForReview() {
      await ask('Do you like Varnelle? The store would take a rating here.', {
        rate: '★★★★★',
        later: 'Not now',
      });
    },
  };
}
