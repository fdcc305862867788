import { useRef } from 'react';
import { announce } from '@platform/announce';
import { useWhenChanged } from '@app/utils/hiddenScreens';

/** Whoever types wants to hear of the whole word, and not of each letter. */
const SETTLES_MS = 600;

/**
 * Tells screen readers what a search has found, once it stays so. The same words count anew for another question.
 */
export function useHeard(words: string | false | undefined, question?: unknown): void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useWhenChanged(
    words ? `${String(question)} ${words}` : '',
    () => {
      clearTimeout(timer.current);
      if (words) timer.current = setTimeout(announce, SETTLES_MS, words);
    },
    '',
  );
}
