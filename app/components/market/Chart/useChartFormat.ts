import { useMemo } from 'react';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { formatAxisDate, type AxisDateStyle } from '@app/lib/market/chart';
import { useAppState } from '@app/store/useAppState';

/** How a chart writes amounts and dates. The functions change only when they write otherwise. */
export function useChartFormat() {
  const { currentLanguage } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  return useMemo(
    () => ({
      formatValue: (usd: number) => formatConvertedPrice(usd, currency) ?? '–',
      formatDate: (time: number, style: AxisDateStyle) => formatAxisDate(time, currentLanguage, style),
    }),
    [currency, currentLanguage],
  );
}
