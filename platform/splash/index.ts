/**
 * The picture that stands before the app does. The page draws it without any script; here it is taken away, or made
 * to say why the app can't start.
 */

const element = () => document.getElementById('splash');

/** The element that the app is drawn in, under the splash. */
export const rootElement = (): HTMLElement => document.getElementById('root')!;

let tellGone = () => {};
/** Resolves once the user sees the app itself. Work that its first screen doesn't need waits for this. */
export const splashGone = new Promise<void>((resolve) => (tellGone = resolve));

export function hideSplash(): void {
  element()?.remove();
  tellGone();
}

/** Shows immediately the message that the page otherwise shows when the app's files take long to load. */
export const admitDelay = (): void => element()?.querySelector('.late')?.classList.remove('late');

interface SplashMessage {
  text: string;
  /** A button for what the user can do about it, if there is anything. */
  action?: { label: string; run: () => void };
}

export function showOnSplash({ text, action }: SplashMessage): void {
  const place = element()?.querySelector('[role="status"]');
  if (!place) return;
  const words = document.createElement('p');
  words.textContent = text;
  place.replaceChildren(words);
  if (!action) return;
  const button = document.createElement('button');
  button.textContent = action.label;
  button.onclick = action.run;
  place.append(button);
}
