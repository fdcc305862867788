/*
 * Shows an icon, a message and up to two buttons. The caller supplies the words and the callbacks,
 * and `kind` decides on nothing but the icon.
 */
import { memo } from 'react';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './MarketStateView.module.css';

interface Props {
  kind: 'error' | 'empty';
  message: string;
  /**
   * The retry button appears whenever this is given, also for `empty`.
   */
  onRetry?: () => void;
  retryA11y?: string;
  /**
   * Independent of `onRetry`: with both, the retry button comes first.
   */
  action?: { label: string; onPress: () => void; testID?: string; accessibilityLabel?: string };
}

/** Stands where a market screen has nothing to show, and says why. */
export const MarketStateView = memo(function MarketStateView({
  kind,
  message,
  onRetry,
  retryA11y,
  action,
}: Props) {
  const { t } = useTranslation();
  // `role="status"` is a polite live region, so screen readers can announce a changed message
  // without the focus moving there.
  return (
    <div role="status" className={styles.state}>
      <MaterialDesignIcons
        name={kind === 'error' ? 'cloud-off-outline' : 'chart-line-variant'}
        size={28}
        color="var(--placeholder)"
      />
      <CustomText as="p" variant="bodyMedium">
        {message}
      </CustomText>
      {onRetry && (
        <Button compact accessibilityLabel={retryA11y} onPress={onRetry}>
          {t('components.priceHistory.retry')}
        </Button>
      )}
      {action && (
        <Button
          compact
          accessibilityLabel={action.accessibilityLabel}
          testID={action.testID}
          onPress={action.onPress}
        >
          {action.label}
        </Button>
      )}
    </div>
  );
});
