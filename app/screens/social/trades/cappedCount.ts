import { formatLocaleNumber } from '@app/lib/i18n';

/** The backend looks for no more matches with one friend. */
export const TRADE_COUNT_CAP = 500;

export const cappedCount = (count: number): string =>
  count >= TRADE_COUNT_CAP ? `${formatLocaleNumber(TRADE_COUNT_CAP)}+` : formatLocaleNumber(count);
