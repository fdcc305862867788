/*
 * Draws the footer from what its parent hands down: a mark per step and a single button, whose
 * label, icon and disabled state come from the current page's action. It keeps no state, and the
 * parent decides what a press does.
 */
import { Button } from '@app/components/ui/Button';
import { useTranslation } from '@app/lib/i18n';
import { keepNoticesAbove } from '@app/lib/notices/clearance';
import type { OnboardingStep } from '@app/lib/onboarding/state';
import type { StepAction } from '@app/onboarding/steps';
import styles from './Onboarding.module.css';

interface Props {
  steps: readonly OnboardingStep[];
  page: OnboardingStep;
  /**
   * Absent until the page has registered one; the button is then disabled and has no label.
   */
  action?: StepAction;
  /** The page goes on under the bar. */
  isRaised: boolean;
  onPress: () => void;
}

/** The bar under all pages, with the progress and the button to the next page. */
export function BottomBar({ steps, page, action, isRaised, onPress }: Props) {
  const { t } = useTranslation();
  // A page that isn't among the steps gives -1, which is raised to 0 and shown as the first. On
  // the third of five steps the index is 2: marks 0 to 2 are reached, and the label says 3 of 5.
  const index = Math.max(0, steps.indexOf(page));
  return (
    <footer ref={keepNoticesAbove} className={styles.bar} data-raised={isRaised || undefined}>
      <div
        role="img"
        aria-label={t('screens:onboarding.stepProgress', { current: index + 1, total: steps.length })}
        className={styles.steps}
      >
        {steps.map((step, at) => (
          <span key={step} className={styles.mark} data-reached={at <= index} data-current={at === index} />
        ))}
      </div>
      <Button
        mode="contained"
        className={styles.action}
        disabled={!action || action.disabled}
        icon={action?.icon}
        onPress={onPress}
      >
        {action?.label}
      </Button>
    </footer>
  );
}
