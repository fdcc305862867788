/**
 * A place above everything on the page, open dialogs too. Taps go through it to what lies below, except where something
 * in it wants them.
 */

const LOOK = `position: fixed; inset: 0; width: auto; height: auto; margin: 0; border: 0; padding: 0;
  overflow: visible; color: inherit; background: none; pointer-events: none`;

/** Whoever draws into the element needn't know where on the page it is at the moment. */
export function createTopLayer(): { element: HTMLElement; remove: () => void } {
  const element = document.createElement('div');
  element.popover = 'manual';
  element.style.cssText = LOOK;

  /** Those that keep the rest of the page from answering, the latest one last. */
  const dialogs = [...document.querySelectorAll<HTMLDialogElement>('dialog:modal')];

  function rise() {
    // Only what stands inside an open dialog answers to touches.
    (dialogs.at(-1) ?? document.body).append(element);
    element.showPopover();
  }
  function follow({ type, target, newState }: ToggleEvent) {
    if (!(target instanceof HTMLDialogElement)) return;
    const isOpen = dialogs.includes(target);
    if (type === 'toggle' && newState === 'open' && !isOpen && target.matches(':modal')) dialogs.push(target);
    // Before it goes, since it would take the layer along.
    else if (type === 'beforetoggle' && newState === 'closed' && isOpen)
      dialogs.splice(dialogs.indexOf(target), 1);
    else return;
    rise();
  }

  // These events don't bubble.
  document.addEventListener('beforetoggle', follow, true);
  document.addEventListener('toggle', follow, true);
  rise();
  return {
    element,
    remove() {
      document.removeEventListener('beforetoggle', follow, true);
      document.removeEventListener('toggle', follow, true);
      element.remove();
    },
  };
}
