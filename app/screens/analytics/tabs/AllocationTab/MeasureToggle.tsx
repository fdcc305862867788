/*
 * Offers two measures, value and count, as a controlled group of buttons: the caller holds the
 * state and gets each new choice. An empty choice from the group is dropped, so one measure stays
 * selected.
 */
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import type { Measure } from '@app/lib/analytics/allocation';
import { useTranslation } from '@app/lib/i18n';

interface Props {
  value: Measure;
  onChange: (measure: Measure) => void;
}

/** Whether the bars compare what copies are worth, or how many there are. */
export function MeasureToggle({ value, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <ToggleButtonGroup
      accessibilityLabel={t('screens:portfolioAnalytics.tabs.allocation')}
      options={[
        { value: 'value', label: t('screens:portfolioAnalytics.allocation.byValue') },
        { value: 'count', label: t('screens:portfolioAnalytics.allocation.byCount') },
      ]}
      value={value}
      onChange={(chosen) => chosen && onChange(chosen)}
      small
      fullWidth
    />
  );
}
