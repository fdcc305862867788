import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './Chart.module.css';

interface Props {
  icon: GlyphName;
  text: string;
  /** The height of the chart that the message replaces. */
  height: number;
  iconSize?: number;
  /** Adds a button that retries a failed request. */
  onRetry?: () => void;
  retryLabel?: string;
}

/** Stands where there would be a chart. */
export function ChartMessage({ icon, text, height, iconSize = 24, onRetry, retryLabel }: Props) {
  const { t } = useTranslation();
  return (
    <div className={styles.message} style={{ minBlockSize: height }}>
      <MaterialDesignIcons name={icon} size={iconSize} color="var(--placeholder)" />
      <CustomText as="p" variant="bodySmall">
        {text}
      </CustomText>
      {onRetry && (
        <Button compact accessibilityLabel={retryLabel} onPress={onRetry}>
          {t('components.priceHistory.retry')}
        </Button>
      )}
    </div>
  );
}
