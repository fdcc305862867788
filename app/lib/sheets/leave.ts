/**
 * A link, a widget or a notification opens its page while a sheet may stand over all of them. The sheets beside the tabs
 * close then; where the user has typed something, they are asked first.
 */
import { liveValue } from '@app/utils/liveValue';

interface OpenSheet {
  hasInput(): boolean;
  close(): void;
}

const sheets = new Set<OpenSheet>();

/** The navigation that goes on once the user has agreed to lose what they typed; null while nothing is asked. */
export const leaveQuestion = liveValue<(() => void) | null>(null);

/** Registers an open sheet until the returned function is called. */
export function noteOpenSheet(sheet: OpenSheet): () => void {
  sheets.add(sheet);
  return () => void sheets.delete(sheet);
}

/** Whether the user has typed something in an open sheet. */
export const isSheetInUse = (): boolean => [...sheets].some((sheet) => sheet.hasInput());

/**
 * Closes the open sheets and then calls `then`: at once, or after the user has agreed. A newer call replaces one that
 * waits.
 */
export function leaveSheets(then: () => void): void {
  const leave = () => {
    leaveQuestion.set(null);
    for (const sheet of [...sheets]) sheet.close();
    then();
  };
  if (isSheetInUse()) leaveQuestion.set(leave);
  else leave();
}
