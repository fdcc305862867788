/**
 * The phone's own dialogs, drawn in the page's top layer. They stand in a shadow tree: the app's styles don't reach
 * them, its text direction and its colour scheme do.
 */
import { back } from '@platform/back';
import { colorScheme } from '@platform/colorScheme';
import styles from './dialog.css?inline';

export { element, icon } from './element';

interface Content {
  /** Spoken when the dialog opens. */
  label: string;
  styles: string;
  /** Draws the content; its controls call `close` once they are done. */
  draw: (close: () => void) => Node[];
}

// Events that don't leave the dialog: the app's own dialogs and its back key listen on the whole page, and must not
// react to them.
const KEPT_INSIDE = ['keydown', 'pointerdown', 'click'];

/** Resolves once the dialog is closed: by its controls, Escape, the back gesture or a tap beside it. */
export function showDialog(content: Content): Promise<void> {
  const host = document.createElement('div');
  for (const type of KEPT_INSIDE) host.addEventListener(type, (event) => event.stopPropagation());
  host.className = schemeOfPage();

  const dialog = document.createElement('dialog');
  dialog.ariaLabel = content.label;
  dialog.tabIndex = -1;
  dialog.append(...content.draw(() => dialog.close()));
  closeOnTapBeside(dialog);

  const style = document.createElement('style');
  style.textContent = styles + content.styles;
  host.attachShadow({ mode: 'open' }).append(style, dialog);
  document.body.append(host);
  dialog.showModal();
  // The browser would focus the first button. Screen readers should begin with the dialog's name, and no button should
  // look selected.
  dialog.focus();
  const forgetBack = back.on(() => {
    dialog.close();
    return true;
  });

  return new Promise((resolve) => {
    dialog.addEventListener('close', () => {
      forgetBack();
      resolve();
      const leaving = dialog.getAnimations({ subtree: true }).map(({ finished }) => finished);
      void Promise.allSettled(leaving).then(() => host.remove());
    });
  });
}

/** The page's own colour scheme; one that names none, or both, leaves the choice to the device. */
function schemeOfPage(): 'light' | 'dark' {
  const named = getComputedStyle(document.body).colorScheme;
  return named === 'light' || named === 'dark' ? named : colorScheme.current;
}

/** Closes on a tap outside the dialog, but not on a press that begins inside and slips off the edge. */
function closeOnTapBeside(dialog: HTMLDialogElement): void {
  const isBeside = ({ clientX: x, clientY: y }: MouseEvent) => {
    const box = dialog.getBoundingClientRect();
    return x < box.left || x > box.right || y < box.top || y > box.bottom;
  };
  let began = false;
  dialog.addEventListener('pointerdown', (event) => (began = isBeside(event)));
  dialog.addEventListener('click', (event) => {
    // A key that presses a button sends a click without a place, which looks like one beside.
    if (began && event.target === dialog && isBeside(event)) dialog.close();
  });
}
