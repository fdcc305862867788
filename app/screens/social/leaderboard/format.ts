import { formatConvertedPrice, formatLocaleNumber } from '@app/lib/i18n';
import type { LeaderboardBoard } from '@app/services/social';
import type { AppState } from '@app/store/handle';

/** Never shortened: what ranks people has to show who is ahead. */
export const formatLeaderboardMetric = (
  board: LeaderboardBoard,
  metric: number,
  currency: AppState['loginReducer']['currency'],
): string =>
  board === 'value' ? (formatConvertedPrice(metric, currency) ?? '—') : formatLocaleNumber(metric);
