import { liveValue } from '@app/utils/liveValue';

/** The height of buttons that stand right above the tab bar, where notices would cover them. */
export const buttonsHeight = liveValue(0);

/** Notices stand above these buttons until the returned function is called. */
export function keepNoticesAbove(buttons: HTMLElement): () => void {
  const observer = new ResizeObserver(() => buttonsHeight.set(buttons.offsetHeight));
  observer.observe(buttons);
  return () => {
    observer.disconnect();
    buttonsHeight.set(0);
  };
}
