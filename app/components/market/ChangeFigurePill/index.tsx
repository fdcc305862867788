/*
 * Shows a change in value as a pill and puts the same change into words for screen readers.
 * `useMovePhrase` ties `movePhrase` to the current language, and the pill joins its phrase with
 * the money figure into one spoken label.
 */
import { memo, useCallback } from 'react';
import { useTranslation, type Translate } from '@app/lib/i18n';
import { changeText, type ChangeFigure } from '@app/lib/portfolioHistory/changeFigures';
import { SignedPill } from '../ChangePill';

/** A change in words; null where there is nothing to say. */
function movePhrase(t: Translate, language: string, { sign, money, pct }: ChangeFigure): string | null {
  if (money === null && pct === null) return null;
  // Comes before the check of `pct` alone, so a change of zero is called unchanged even when only
  // the money is known.
  if (sign === 0) return t('components.priceHistory.a11y.unchanged');
  if (pct === null) return null;
  const digits = { minimumFractionDigits: 1, maximumFractionDigits: 1 };
  // The direction carries the sign, so in English a `pct` of -4 is spoken as down with 4.0.
  return t('components.priceHistory.a11y.movedPct', {
    direction: t(`components.priceHistory.a11y.direction${sign > 0 ? 'Up' : 'Down'}`),
    pct: Math.abs(pct).toLocaleString(language, digits),
  });
}

export function useMovePhrase(): (figure: ChangeFigure) => string | null {
  const { t, currentLanguage } = useTranslation();
  return useCallback((figure) => movePhrase(t, currentLanguage, figure), [t, currentLanguage]);
}

/** By how much a value has changed. Without a figure it keeps its room. */
export const ChangeFigurePill = memo(function ChangeFigurePill({ figure }: { figure: ChangeFigure | null }) {
  const phraseOf = useMovePhrase();
  // Null or empty when there is nothing to say, and the pill is then hidden from screen readers.
  const spoken = figure && [figure.money, phraseOf(figure)].filter(Boolean).join(', ');
  return (
    <SignedPill
      sign={figure?.sign ?? 0}
      style={{ visibility: figure ? undefined : 'hidden' }}
      {...(spoken ? { role: 'img', 'aria-label': spoken } : { 'aria-hidden': true })}
    >
      {figure ? changeText(figure) : '\u00a0'}
    </SignedPill>
  );
});
