/*
 * Shows the user's own cards from two community lists, one at a time, with a toggle between them.
 * The outer component gathers the categories of the rows and gets the indexes for them; the inner
 * one ranks the rows by those indexes and draws the result. With no cards in either list nothing
 * is shown.
 */
import { useMemo, useState } from 'react';
import { AnalyticsItemRow, SectionCard } from '@app/components/analytics/sections';
import { CardRows } from '@app/components/market/Movers';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { yourCommunityCards } from '@app/lib/analytics/communityPicks';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { useCommunityIndexes } from '@app/lib/community/hooks';
import { labelText } from '@app/lib/community/labels';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { useItemRows } from './useItemRows';

type Props = Pick<AnalyticsTabProps, 'rows' | 'currency' | 'openCard'>;
type Indexes = ReturnType<typeof useCommunityIndexes>['indexes'];

const LISTS = ['rarest', 'demand'] as const;

/** Which of the user's cards few others have, and which many want. */
export function CommunitySection(props: Props) {
  const { rows } = props;
  // Each category is asked for once, and rows without one are left out. The memo keeps the same
  // array until the rows change.
  const categories = useMemo(
    () => [...new Set(rows.map(({ categoryId }) => categoryId))].filter((id) => id !== null),
    [rows],
  );
  const { indexes } = useCommunityIndexes(categories);
  // Reading the files and ranking by them take long enough to be two steps.
  return <Picks {...props} indexes={indexes} />;
}

function Picks({ rows, currency, openCard, indexes }: Props & { indexes: Indexes }) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState<(typeof LISTS)[number]>('rarest');
  const picks = useMemo(() => yourCommunityCards(rows, indexes), [rows, indexes]);
  const other = chosen === 'rarest' ? 'demand' : 'rarest';
  // An empty list gives way to the other: with "rarest" chosen, 0 cards there and 4 in "demand",
  // the 4 are shown. The choice itself isn't touched, so it takes effect again once its list has
  // cards.
  const list = picks[chosen].length ? chosen : other;
  const shown = picks[list];
  // Takes the cards of both lists, so that switching between them doesn't change which cards are
  // covered.
  const itemRow = useItemRows(
    rows,
    LISTS.flatMap((name) => picks[name]),
    openCard,
  );
  // After the fallback above, an empty list here means that both are empty.
  if (!shown.length) return null;

  // The toggle needs cards in both lists. Its handler ignores an empty value, so one of the two
  // stays chosen.
  return (
    <SectionCard title={t('screens:portfolioAnalytics.community.title')}>
      {LISTS.every((name) => picks[name].length > 0) && (
        <ToggleButtonGroup
          accessibilityLabel={t('screens:portfolioAnalytics.community.title')}
          options={LISTS.map((value) => ({
            value,
            label: t(`screens:portfolioAnalytics.community.${value}`),
          }))}
          value={list}
          onChange={(value) => value && setChosen(value)}
          small
          fullWidth
        />
      )}
      <CardRows>
        {shown.map(({ itemId, valueUsd, label }) => (
          <AnalyticsItemRow
            key={itemId}
            {...itemRow(itemId, shown)}
            detail={label && labelText(t, label)}
            valueText={valueUsd === null ? null : formatConvertedPrice(valueUsd, currency)}
          />
        ))}
      </CardRows>
    </SectionCard>
  );
}
