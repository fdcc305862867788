import type { SetAnalyticsTab } from '@app/lib/analytics/preferences';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import type { CatalogSet } from '@app/lib/catalog/queries';
import type { useSetCards } from '@app/lib/userData/joinHooks';

/** The rows are the user's copies of the set's items; the cards are all that the set has. */
export interface SetAnalyticsTabProps extends AnalyticsTabProps {
  setId: number;
  set: CatalogSet;
  setCards: ReturnType<typeof useSetCards>;
  showTab: (tab: SetAnalyticsTab) => void;
  /** Opens the chart of what the set was worth. */
  openSetIndex: () => void;
}
