/*
 * Words the result of concentration() as up to three sentences: the share of the top card, that of
 * the top group, and how many cards make up half. Without a result there is no card.
 */
import { useMemo } from 'react';
import { analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { CustomText } from '@app/components/ui/Text';
import { shareWhole } from '@app/lib/analytics/allocation';
import { CONCENTRATION_TOP, concentration } from '@app/lib/analytics/holdings';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { useTranslation } from '@app/lib/i18n';

/** On how few cards the value rests. */
export function ConcentrationSection({ rows }: Pick<AnalyticsTabProps, 'rows'>) {
  const { t } = useTranslation();
  const stats = useMemo(() => concentration(rows), [rows]);
  if (!stats) return null;
  const { itemCount, top1Share, top10Share, halfCount } = stats;
  const text = (key: string, options?: Record<string, string | number>) =>
    t(`screens:portfolioAnalytics.concentration.${key}`, options);
  // The second sentence needs more cards than CONCENTRATION_TOP, since otherwise that group would
  // be the whole collection. A sentence that doesn't apply stays in the array as false and is
  // passed over when drawn.
  const lines = [
    text('top1', { pct: shareWhole(top1Share) }),
    itemCount > CONCENTRATION_TOP && text('top10', { pct: shareWhole(top10Share) }),
    halfCount !== null && text('half', { count: halfCount }),
  ];
  return (
    <SectionCard title={text('title')}>
      {lines.map(
        (line) =>
          line && (
            <CustomText key={line} as="p" className={analyticsStyles.line}>
              {line}
            </CustomText>
          ),
      )}
    </SectionCard>
  );
}
