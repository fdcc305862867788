/** Fields that the user has typed in. */
const typedIn = new WeakSet<EventTarget>();
globalThis.document?.addEventListener('input', ({ target }) => typedIn.add(target!), { capture: true });

const FORM_FIELDS =
  'textarea, input:not([type=search], [inputmode=search], [type=checkbox], [type=radio], [type=range])';

/** Whether a form is being filled in: what was typed is still to be seen. A search doesn't count. */
export const isFillingIn = (): boolean =>
  [...document.querySelectorAll<HTMLInputElement>(FORM_FIELDS)].some(
    (field) => typedIn.has(field) && field.value !== '' && field.checkVisibility(),
  );
