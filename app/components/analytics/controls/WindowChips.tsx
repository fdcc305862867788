/*
 * Shows a choice of time windows as a row of toggle buttons and reports the one that is picked.
 * The caller owns the selection: it passes `value` in and hears of a change through `onChange`,
 * which is skipped when the group reports no window.
 */
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { useTranslation } from '@app/lib/i18n';
import { INDEX_WINDOWS, type IndexWindow } from '@app/lib/market/indexes';

/** The windows that the analyses reckon over. */
export const ANALYTICS_WINDOWS = INDEX_WINDOWS;
export type AnalyticsWindow = IndexWindow;

/**
 * Generic, so that a caller that offers only some of the windows gets just those back in
 * `onChange`.
 */
interface Props<Window extends AnalyticsWindow> {
  windows: readonly Window[];
  value: Window;
  onChange: (window: Window) => void;
}

export function WindowChips<Window extends AnalyticsWindow>({ windows, value, onChange }: Props<Window>) {
  const { t } = useTranslation();
  return (
    <ToggleButtonGroup
      accessibilityLabel={t('a11y.timeRange')}
      options={windows.map((window) => ({
        value: window,
        label: t(`components.priceHistory.timeframes.${window}`),
        accessibilityLabel: t(`components.priceHistory.timeframesA11y.${window}`),
      }))}
      value={value}
      onChange={(window) => window && onChange(window)}
      small
      fullWidth
    />
  );
}
