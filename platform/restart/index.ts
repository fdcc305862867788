/**
 * Starts the app again from its first script, as a phone does after an update. It is also the way back to storage that a
 * browser has taken away from the running page: iPhones do that in the background, and only a new page gets it back.
 */
import { createSignal } from '@platform/signal';

/** Says that the page has lost what it stores. Whoever started the app finds the moment to call `comeBack`. */
export const storageLoss = createSignal<Error>();

/** What the next page has to know: that the user was elsewhere in the app, and maybe that starting again is no cure. */
const NOTE = 'varnelle.comeBack';
type Note = 'there' | 'in vain';

/** A page that loses its storage so soon after such a start wouldn't fare better with another one. */
const SOON_MS = 60_000;

/** How long the next page waits for what this one still has to save. */
const LAST_STEPS_MS = 5000;

const note = takeNote();

/** The user had the app open and shall find it as it was. */
export const hasComeBack = note !== undefined;

/** The storage went away twice within a minute, so the user should be asked before the app tries again. */
export const cameBackInVain = note === 'in vain';

export function restart(): void {
  location.reload();
}

/** Starts again where the user is now. */
export function restartHere(next: Note = 'there'): void {
  try {
    sessionStorage.setItem(NOTE, next);
  } catch {
    // The browser refuses, and the app starts as usual.
  }
  restart();
}

const lastSteps: (() => Promise<unknown>)[] = [];

/** Adds a step that saves what would be gone with the page. */
export const beforeComingBack = (step: () => Promise<unknown>): void => void lastSteps.push(step);

/** Gets the lost storage back. */
export async function comeBack(): Promise<void> {
  const isSoon = hasComeBack && performance.now() < SOON_MS;
  await Promise.race([
    Promise.allSettled(lastSteps.map((step) => step())),
    new Promise((resolve) => setTimeout(resolve, LAST_STEPS_MS)),
  ]);
  restartHere(isSoon ? 'in vain' : 'there');
}

function takeNote(): Note | undefined {
  try {
    const found = sessionStorage.getItem(NOTE);
    sessionStorage.removeItem(NOTE);
    return (found as Note) ?? undefined;
  } catch {
    return undefined;
  }
}
