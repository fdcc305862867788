/*
 * Offers the conditions as a row of chips, of which the one equal to the given value is marked as
 * pressed. The choice itself lives with the parent: a press reports the condition through
 * onChange, and the mark moves once a new value comes back. With a header, Caption stands above
 * the chips and keeps its own state for the guide that it opens.
 */
import { useState } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { CONDITIONS, type Condition } from '@app/lib/userData/fields';
import styles from './Condition.module.css';
import { ConditionGuideModal } from './ConditionGuideModal';
import { conditionNameKey } from './conditionLabels';

interface Props {
  /** Null where none applies, as to a graded copy. */
  value: Condition | null;
  /**
   * Called for the chip that is already pressed as well; there is no way to choose none from here.
   */
  onChange: (condition: Condition) => void;
  /** Names the choice, and opens the guide to it. */
  header?: boolean;
  /**
   * Reaches the chips but not the caption, so the guide can still be read while the choice is
   * locked.
   */
  disabled?: boolean;
}

export function ConditionChips({ value, onChange, header, disabled }: Props) {
  const { t } = useTranslation();
  // A null value equals no condition, so no chip is marked then.
  return (
    <div className={styles.choice}>
      {header && <Caption />}
      <div
        role="group"
        aria-label={t('components.condition.chipsLabel')}
        className={styles.chips}
        data-header={header || undefined}
      >
        {CONDITIONS.map((condition) => (
          <Pressable
            key={condition}
            disabled={disabled}
            accessibilityLabel={t(conditionNameKey(condition))}
            aria-pressed={condition === value}
            testID={`condition-chip-${condition}`}
            onPress={() => onChange(condition)}
            className={styles.chip}
          >
            {condition}
          </Pressable>
        ))}
      </div>
    </div>
  );
}

function Caption() {
  const { t } = useTranslation();
  // Kept here and not in ConditionChips, so that opening the guide doesn't render the chips again.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Pressable
        accessibilityLabel={t('components.condition.guide.a11y')}
        aria-description={t('components.condition.guide.hintA11y')}
        aria-haspopup="dialog"
        testID="condition-guide-open"
        onPress={() => setOpen(true)}
        className={styles.caption}
      >
        <CustomText variant="label" numberOfLines={1}>
          {t('components.condition.chipsLabel')}
        </CustomText>
        <MaterialDesignIcons name="information-outline" size={16} />
      </Pressable>
      <ConditionGuideModal visible={isOpen} onDismiss={() => setOpen(false)} />
    </>
  );
}
