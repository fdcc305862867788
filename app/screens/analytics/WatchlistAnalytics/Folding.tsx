/*
 * Hands its render function either the first five rows or the whole list, and adds a toggle below
 * when there are more than five.
 */
import { useState, type ReactNode } from 'react';
import { analyticsStyles } from '@app/components/analytics/sections';
import { Button } from '@app/components/ui/Button';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';

interface Props<Row> {
  rows: readonly Row[];
  testID: string;
  children: (shown: readonly Row[]) => ReactNode;
}

const FEW = 5;

/** The first few rows, and all of them on demand. */
export function Folding<Row>({ rows, testID, children }: Props<Row>) {
  const { t } = useTranslation();
  // The state outlives a change of rows. A list that shrinks to five or fewer loses its button,
  // but it is then shown whole in either state.
  const [isExpanded, setExpanded] = useState(false);
  return (
    <>
      {children(isExpanded ? rows : rows.slice(0, FEW))}
      {rows.length > FEW && (
        <Button
          compact
          testID={testID}
          className={analyticsStyles.cardEndToggle}
          onPress={() => setExpanded(!isExpanded)}
        >
          {isExpanded
            ? t('screens:watchlistAnalytics.showLess')
            : t('screens:watchlistAnalytics.showAll', { count: formatLocaleNumber(rows.length) })}
        </Button>
      )}
    </>
  );
}
