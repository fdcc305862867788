import { MarketStateView } from '@app/components/market/MarketStateView';
import { useTranslation } from '@app/lib/i18n';

interface Props {
  /** Names the part that failed, so that screen readers can tell several such buttons apart. */
  title?: string;
  onRetry: () => void;
}

export function LoadFailed({ title, onRetry }: Props) {
  const { t } = useTranslation();
  const retry = t('screens:portfolioAnalytics.state.retryA11y');
  return (
    <MarketStateView
      kind="error"
      message={t('screens:portfolioAnalytics.state.loadFailed')}
      onRetry={onRetry}
      retryA11y={title ? `${retry}: ${title}` : retry}
    />
  );
}
