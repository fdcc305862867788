/**
 * When what has the focus leaves the page or is disabled, browsers let whoever uses keys or a screen reader begin anew
 * at the top of the page. Here they go on beside it instead, else where they came from, else at the screen's heading.
 */

/** Not a text field: the keyboard would come up by itself. */
const CONTROLS = 'button:enabled, a[href], [tabindex="0"]:not(input, textarea)';

/** How far up from the lost control something still counts as beside it. */
const LEVELS = 3;

/** How many controls are remembered that had the focus before. */
const REMEMBERED = 8;

const canHaveFocus = (element: HTMLElement) =>
  element.isConnected &&
  !element.matches(':disabled') &&
  !element.closest('[inert]') &&
  element.checkVisibility({ visibilityProperty: true });

interface Gap {
  parent: Element | null;
  /** What comes right behind the gap, or fills it. */
  next: Node | null;
}

/** Where the element was, in what is left of the page. */
function gapOf(element: Element, changes: readonly MutationRecord[]): Gap {
  let gap: Gap = { parent: element.parentElement, next: element };
  let lost: Node = element;
  for (const { target, removedNodes, nextSibling } of changes) {
    if (![...removedNodes].some((node) => node.contains(lost))) continue;
    gap = { parent: target as Element, next: nextSibling };
    lost = target;
  }
  return gap;
}

function findBeside({ parent, next }: Gap, scope: Element): HTMLElement | undefined {
  let reference = next;
  let around = parent;
  for (let level = 0; level < LEVELS && around && scope.contains(around); level++) {
    const controls = [...around.querySelectorAll<HTMLElement>(CONTROLS)].filter(
      (control) => control.tabIndex >= 0 && canHaveFocus(control),
    );
    const isBehind = (control: HTMLElement) =>
      reference === control ||
      (reference?.isConnected &&
        reference.compareDocumentPosition(control) &
          (Node.DOCUMENT_POSITION_FOLLOWING | Node.DOCUMENT_POSITION_CONTAINED_BY));
    const found = controls.find(isBehind) ?? controls.at(-1);
    if (found) return found;
    reference = around;
    around = around.parentElement;
  }
  return undefined;
}

/** Looks after everything inside the element, for as long as the page lives. */
export function keepFocus(root: HTMLElement): void {
  const page = root.ownerDocument;
  let focused: HTMLElement | undefined;
  let before: HTMLElement[] = [];
  let frame = 0;

  root.addEventListener('focusin', ({ target }) => {
    if (focused && focused !== target) before = [focused, ...before].slice(0, REMEMBERED);
    focused = target as HTMLElement;
  });
  // A tap on nothing gives the focus up on purpose. What is being removed has left the page by the end of the task.
  root.addEventListener('focusout', ({ target, relatedTarget }) => {
    if (relatedTarget) return;
    queueMicrotask(() => {
      if (target === focused && canHaveFocus(focused as HTMLElement)) focused = undefined;
    });
  });
  // Rows that are scrolled away by a finger take the focus with them, and nobody misses it.
  root.addEventListener('touchmove', () => (focused = undefined), { passive: true });

  function restore(gap: Gap) {
    const { activeElement } = page;
    if (activeElement && activeElement !== page.body && canHaveFocus(activeElement as HTMLElement)) return;
    const scope = gap.parent?.closest('dialog[open], [data-scene]');
    // Screens that come and go choose the place by themselves.
    if (!scope?.isConnected || scope.closest('[inert]')) return;
    const opener = before.find((element) => scope.contains(element) && canHaveFocus(element));
    const place = findBeside(gap, scope) ?? opener ?? scope.querySelector<HTMLElement>('h1, h2');
    place?.focus({ preventScroll: true });
  }

  new MutationObserver((changes) => {
    if (!focused || (focused.isConnected && !focused.matches(':disabled'))) return;
    const gap = gapOf(focused, changes);
    focused = undefined;
    // Whoever removed it may have a better place in mind.
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(() => restore(gap));
  }).observe(root, { childList: true, subtree: true, attributes: true, attributeFilter: ['disabled'] });
}
