/**
 * When what has the focus leaves the page, is disabled or answers no more, browsers let whoever uses keys or a screen
 * reader begin anew at the top of the page. Here they go on beside it instead, else where they came from, else at the
 * heading of what is before them.
 */

/** Not a text field: the keyboard would come up by itself. */
const CONTROLS = 'button:enabled, a[href], [tabindex="0"]:not(input, textarea)';
const TYPING = 'input, textarea';

/** The parts of the page that come and go as a whole: screens, dialogs, sheets, bars of actions, notices. */
const PLACES = 'dialog, [role=dialog], [role=toolbar], [popover], [data-scene]';

/** How far up from the lost control something still counts as beside it. */
const LEVELS = 3;

/** In how many places it is remembered what had the focus last. */
const REMEMBERED = 8;

const isLost = (element: HTMLElement) =>
  !element.isConnected || element.matches(':disabled') || element.closest('[inert], [hidden]') !== null;

const canHaveFocus = (element: HTMLElement) =>
  !isLost(element) && element.checkVisibility({ visibilityProperty: true });

interface Gap {
  parent: Element | null;
  /** Null at the parent's beginning. Whatever fills the gap comes right behind it. */
  before: Node | null;
}

interface Step {
  place: Element;
  element: HTMLElement;
  /** Where the element was, in what is left of the page. */
  gap?: Gap;
}

function gapOf(element: Element, changes: readonly MutationRecord[] = []): Gap {
  let gap: Gap = { parent: element.parentElement, before: element.previousSibling };
  let lost: Node = element;
  for (const { target, removedNodes, previousSibling } of changes) {
    const removed = [...removedNodes];
    if (removed.some((node) => node.contains(lost))) {
      gap = { parent: target as Element, before: previousSibling };
      lost = target;
    } else if (removed.includes(gap.before as ChildNode)) gap.before = previousSibling;
  }
  return gap;
}

const controlsIn = (place: Element) =>
  [...place.querySelectorAll<HTMLElement>(CONTROLS)].filter(
    (control) => control.tabIndex >= 0 && canHaveFocus(control),
  );

const isBehind = (control: HTMLElement, node: Node) =>
  (node.compareDocumentPosition(control) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;

function findBeside({ parent, before }: Gap, place: Element): HTMLElement | undefined {
  let reference: Node | null | undefined = before ? before.nextSibling : parent?.firstChild;
  let around = parent;
  for (let level = 0; level < LEVELS && around && place.contains(around); level++) {
    const controls = controlsIn(around);
    const found =
      controls.find((control) => control === reference || (reference && isBehind(control, reference))) ??
      controls.at(-1);
    if (found) return found;
    reference = around;
    around = around.parentElement;
  }
  return undefined;
}

/** Goes on with what comes behind everything in the element; at the end of the page, with its beginning. */
export function focusBehind(element: HTMLElement): void {
  const controls = controlsIn(element.closest('dialog') ?? element.ownerDocument.body);
  const next = controls.find((control) => isBehind(control, element) && !element.contains(control));
  (next ?? controls[0])?.focus();
}

/** Looks after the app in this element and what it lays over the page, for as long as the page lives. */
export function keepFocus(root: HTMLElement): void {
  const page = root.ownerDocument;
  const { body } = page;
  /** The latest first, one for each place. */
  let steps: Step[] = [];
  /** The first step, until the focus is given up on purpose. */
  let current: Step | undefined;
  let frame = 0;

  // Before anybody, since dialogs keep what happens in them from those that drew them.
  const listen = <Type extends keyof DocumentEventMap>(
    type: Type,
    act: (event: DocumentEventMap[Type]) => void,
  ) => page.addEventListener(type, act, { capture: true, passive: true });

  listen('focusin', (event) => {
    const element = event.target as HTMLElement;
    const place = element.closest(PLACES) ?? body;
    current = { place, element };
    steps = [current, ...steps.filter((step) => step.place !== place)].slice(0, REMEMBERED);
  });

  // A tap on nothing gives the focus up on purpose. A field may also lose it for its keyboard to go.
  let isTapping = false;
  listen('mousedown', () => (isTapping = true));
  listen('mouseup', () => (isTapping = false));
  listen('focusout', ({ relatedTarget }) => {
    if (isTapping && !relatedTarget) current = undefined;
  });
  // Rows that are scrolled away by a finger take the focus with them, and nobody misses it.
  listen('touchmove', () => (current = undefined));

  const take = (element: HTMLElement | undefined) => {
    element?.focus({ preventScroll: true });
    // An open dialog keeps it from everything outside.
    return element !== undefined && page.activeElement === element;
  };

  const goOnAt = ({ element, place, gap }: Step) =>
    (canHaveFocus(element) && !element.matches(TYPING) && take(element)) ||
    take(findBeside(gap ?? gapOf(element), place));

  function restore(lost: Step) {
    const { activeElement } = page;
    if (activeElement && activeElement !== body && canHaveFocus(activeElement as HTMLElement)) return;
    // Screens that come and go choose the place by themselves, but not where one was seen all the time.
    const scene = lost.element.closest<HTMLElement>('[data-scene]:not([data-transparent])');
    if ((scene && isLost(scene)) || goOnAt(lost)) return;
    const { parent } = lost.gap ?? gapOf(lost.element);
    let around = parent?.closest(PLACES) ?? root;
    while (!startIn(around, lost) && around !== root) around = around.parentElement?.closest(PLACES) ?? root;
  }

  function startIn(place: Element, lost: Step): boolean {
    const headings = [...place.querySelectorAll<HTMLElement>('h1, h2')];
    return (
      steps.some((step) => step !== lost && place.contains(step.place) && goOnAt(step)) ||
      take(headings.find(canHaveFocus)) ||
      take(controlsIn(place)[0])
    );
  }

  new MutationObserver((changes) => {
    for (const step of steps) if (!step.element.isConnected) step.gap ??= gapOf(step.element, changes);
    const lost = current;
    if (!lost || !isLost(lost.element)) return;
    current = undefined;
    // The code that removed the element may set the focus itself, and has until the next frame for it.
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(() => restore(lost));
  }).observe(body, {
    childList: true,
    subtree: true,
    attributes: true,
    attributeFilter: ['disabled', 'inert', 'hidden'],
  });
}
