import { useEffect, useRef } from 'react';
import { announce } from '@platform/announce';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { useWhenChanged } from '@app/utils/hiddenScreens';

/** Debounces what screen readers announce, so that they tell the results of a word and not of each letter. */
const SETTLES_MS = 600;

/**
 * Tells screen readers what a search or a step has led to, once it stays so. The same words count anew for another
 * question.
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
  useEffect(() => () => clearTimeout(timer.current), []);
}

interface Found {
  query: string;
  /** Undefined while it isn't known. */
  count: number | undefined;
  /** What is counted. */
  label: string;
  /** What is said when there is nothing. */
  none: string;
}

/** Tells screen readers how many results a search has found. */
export function useHeardCount({ query, count, label, none }: Found): void {
  const { t } = useTranslation();
  const isSearched = query.trim() !== '' && count !== undefined;
  const words = count ? t('components.cardsFlatlist.count', { label, n: formatLocaleNumber(count) }) : none;
  useHeard(isSearched && words, query.trim());
}
