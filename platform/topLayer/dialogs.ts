/**
 * Which dialog stands before all others: only what is inside it answers to touches and is heard by screen readers. The
 * page can't be asked, since it knows its dialogs by their place and not by when they opened.
 */
import { createSignal } from '@platform/signal';

/** The open modal dialogs, the one opened last at the end. */
let dialogs: HTMLDialogElement[] = [];
const changed = createSignal();

function follow({ type, target, newState }: ToggleEvent) {
  if (!(target instanceof HTMLDialogElement)) return;
  const others = dialogs.filter((dialog) => dialog !== target && dialog.isConnected);
  if (type === 'toggle' && target.matches(':modal')) dialogs = [...others, target];
  // Handled before the dialog closes, so that elements which were put into it can be moved out first.
  else if (type === 'beforetoggle' && newState === 'closed') dialogs = others;
  else return;
  changed.emit();
}

// These events don't bubble.
document.addEventListener('beforetoggle', follow, true);
document.addEventListener('toggle', follow, true);

export const frontmost = {
  /** The dialog, or the page's body while none is open. */
  get element(): HTMLElement {
    return dialogs.findLast((dialog) => dialog.isConnected) ?? document.body;
  },

  /** Calls the watcher when a dialog has opened or is about to close; returns an unsubscribe function. */
  watch: changed.subscribe,
};
