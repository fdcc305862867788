/*
 * Shows one catalogue's name, status text and progress bar, and a retry button after an error. The
 * words come from hooks that render the row again, while the bar subscribes to the catalogue
 * status itself and moves a spring value without setting state. The key for the status text is
 * exported, so that spoken announcements use the same wording as the row.
 */
import { useEffect, useState } from 'react';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { springValue, type Spring } from '@app/components/ui/motion';
import { ProgressTrack } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { useCategoryDisplayPercent, useCategoryErrorKind, useCategoryPhase } from '@app/lib/catalog/hooks';
import { CATEGORY_REGION, type CategoryId } from '@app/lib/catalog/regions';
import { getCatalogStatus, subscribeCatalogStatus, type CategoryPhase } from '@app/lib/catalog/status';
import { useTranslation } from '@app/lib/i18n';
import styles from './Download.module.css';

const FILL_SPRING: Spring = { damping: 30, stiffness: 200 };

/**
 * An idle catalogue is shown as waiting its turn: 'idle' gives the key ending in 'queued', while
 * any other phase, such as 'error', is its own ending.
 */
export const statusTextKey = (phase: CategoryPhase) =>
  `screens:download.status.${phase === 'idle' ? 'queued' : phase}`;

interface Props {
  categoryId: CategoryId;
  /**
   * Offline, a failed row leaves out its error text, since the note under the rows then speaks of
   * the connection. The retry button stays.
   */
  online: boolean;
  /**
   * Takes a list because the page uses the same function for its automatic retries; a row passes
   * just its own category.
   */
  onRetry: (categories: CategoryId[]) => void;
}

/** How far one of the three catalogues is, and what can be done when it doesn't arrive. */
export function RegionRow({ categoryId, online, onRetry }: Props) {
  const { t } = useTranslation();
  const phase = useCategoryPhase(categoryId);
  const percent = useCategoryDisplayPercent(categoryId);
  // Only 'storage' has a text of its own; any other kind, or none, gets the generic one.
  const errorKind = useCategoryErrorKind(categoryId);
  const region = t(`screens:download.region.${CATEGORY_REGION[categoryId]}`);
  const status = t(statusTextKey(phase), { percent });

  return (
    <div className={styles.row} role="group" aria-label={region}>
      <div
        className={styles.line}
        role="progressbar"
        aria-label={`${region}, ${status}`}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
      >
        <CustomText numberOfLines={1} className={styles.region}>
          {region}
        </CustomText>
        <CustomText tabular className={styles.status} data-phase={phase}>
          {status}
          {phase === 'ready' && <MaterialDesignIcons name="check-circle" size={20} color="var(--primary)" />}
          {phase === 'error' && <MaterialDesignIcons name="alert-circle" size={20} />}
        </CustomText>
      </div>
      <Bar categoryId={categoryId} />
      {phase === 'error' && (
        <div className={styles.error}>
          {online && (
            <CustomText as="p" variant="bodyMedium" aria-live="polite">
              {t(`screens:onboarding.download.errors.${errorKind === 'storage' ? 'storage' : 'generic'}`)}
            </CustomText>
          )}
          <Button compact className={styles.retry} onPress={() => onRetry([categoryId])}>
            {t('screens:download.retry')}
          </Button>
        </div>
      )}
    </div>
  );
}

/**
 * Reads the status at the time of the call, so the subscription below never works with a value
 * left over from a render.
 */
const progressOf = (category: CategoryId) => getCatalogStatus().category[category].progress;

/** Follows the install by itself: it moves far more often than the words change. */
function Bar({ categoryId }: Pick<Props, 'categoryId'>) {
  // Created once per mounted bar and started at the present progress, so a bar that appears
  // halfway through an install doesn't run up from zero.
  const [fraction] = useState(() => springValue(progressOf(categoryId)));
  useEffect(() => {
    const follow = () => {
      const progress = progressOf(categoryId);
      // The subscription also reports changes that leave this progress as it was. Comparing with
      // the target, not with the value on its way there, keeps a running spring from being started
      // again.
      if (progress !== fraction.target) void fraction.springTo(progress, FILL_SPRING);
    };
    // Catches up with progress made between the first render and the subscription, and with a
    // changed category.
    follow();
    return subscribeCatalogStatus(follow);
  }, [categoryId, fraction]);
  return <ProgressTrack fraction={fraction} aria-hidden className={styles.bar} />;
}
