/*
 * Explains the conditions in a dialog: an introduction, one GuideRow for each entry of CONDITIONS
 * in that order, and a closing note on values. The names, text keys and percentages come from
 * conditionLabels, so the guide follows the same multipliers as the hints elsewhere. Parts that
 * are drawn separately are put together into one spoken label for screen readers.
 */
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { ListFormModal } from '@app/components/lists/ListForm';
import { dialogStyles } from '@app/components/ui/Modal';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { CONDITIONS, type Condition } from '@app/lib/userData/fields';
import { classNames } from '@app/utils/classNames';
import styles from './Condition.module.css';
import { ConditionBadge } from './ConditionBadge';
import { conditionKey, conditionNameKey, conditionPercent } from './conditionLabels';

interface Props {
  visible: boolean;
  /**
   * The parent owns visibility; this must set visible to false, since the dialog keeps no state of
   * its own.
   */
  onDismiss: () => void;
}

/** Tells what each condition looks like, and the share of the near-mint value that it is counted at. */
export function ConditionGuideModal({ visible, onDismiss }: Props) {
  const { t } = useTranslation();
  const valueTitle = t('components.condition.guide.valueTitle');
  // The note names the near-mint condition through its translated name, so it stays in step with
  // the row above. Title and note are kept in variables because each is used twice: once drawn but
  // hidden from screen readers, and once in the note's label.
  const valueNote = t('components.condition.guide.valueNote', { condition: t(conditionNameKey('NM')) });
  return (
    <ListFormModal
      visible={visible}
      onDismiss={onDismiss}
      dismissable
      showCloseButton
      scrollable
      title={t('components.condition.guide.title')}
      contentClassName={classNames(dialogStyles.content, dialogStyles.contentFirst, styles.guide)}
    >
      <CustomText as="p" variant="bodySmall" className={styles.subtle}>
        {t('components.condition.guide.intro')}
      </CustomText>
      {CONDITIONS.map((condition) => (
        <GuideRow key={condition} condition={condition} />
      ))}
      <div
        role="note"
        aria-label={`${valueTitle}. ${valueNote}`}
        data-testid="condition-guide-values"
        className={styles.values}
      >
        <div aria-hidden className={styles.valuesHead}>
          <MaterialDesignIcons name="tag-outline" size={16} />
          <CustomText variant="section">{valueTitle}</CustomText>
        </div>
        <CustomText as="p" variant="bodySmall" aria-hidden>
          {valueNote}
        </CustomText>
      </div>
    </ListFormModal>
  );
}

function GuideRow({ condition }: { condition: Condition }) {
  const { t } = useTranslation();
  const label = t(conditionNameKey(condition));
  // A whole number: a multiplier of 0.85 would give 85, which is drawn as 85%.
  const pct = conditionPercent(condition);
  // The key ends in the condition in lower case, so NM reads descriptions.nm. Every description is
  // handed the name of HP, whichever row it belongs to, for texts that refer to that condition.
  const description = t(`components.condition.guide.descriptions.${conditionKey(condition)}`, {
    condition: t(conditionNameKey('HP')),
  });
  // The image role makes the row one item for screen readers, so rowA11y has to carry the name,
  // percentage and description that are drawn inside.
  return (
    <div
      role="img"
      aria-label={t('components.condition.guide.rowA11y', { label, pct, description })}
      data-testid={`condition-guide-${condition}`}
      className={styles.guideRow}
    >
      <ConditionBadge condition={condition} />
      <CustomText numberOfLines={1} className={styles.guideName}>
        {label}
      </CustomText>
      <CustomText tabular className={styles.percent}>
        {`${pct}%`}
      </CustomText>
      <CustomText as="p" variant="bodySmall" className={styles.description}>
        {description}
      </CustomText>
    </div>
  );
}
