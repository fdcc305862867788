/*
 * Lets the user type, save or clear an amount, and leaves storing it to the caller. The typed text
 * is the only state; the amount and its validity are worked out from it on each render. None of
 * the three callbacks is followed by closing the dialog here, so the caller has to change visible
 * itself.
 */
import { useId, useState } from 'react';
import { Button } from '@app/components/ui/Button';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import { isGradingCostAmount } from '@app/lib/analytics/preferences';
import { useTranslation } from '@app/lib/i18n';
import { parseAmount } from '@app/lib/prices/money';
import styles from './tabs.module.css';

interface Props {
  visible: boolean;
  /** The currency in which the amount is typed. */
  currencyCode: string;
  initial: string;
  /** Whether there is a cost to take away. */
  canClear: boolean;
  onDismiss: () => void;
  onSave: (amount: number) => void;
  onClear: () => void;
}

/** Asks what the grading of one card costs. Each opening needs a new one, so that it begins with what is stored. */
export function GradingCostDialog({
  visible,
  currencyCode,
  initial,
  canClear,
  onDismiss,
  onSave,
  onClear,
}: Props) {
  const { t } = useTranslation();
  const titleId = useId();
  const hintId = useId();
  // The initial text is read on mount alone. If it changes while the dialog stays mounted, the
  // field keeps what it has, which is why the caller must give each opening a new key.
  const [text, setText] = useState(initial);
  const amount = parseAmount(text);
  const isValid = isGradingCostAmount(amount);
  // The check is repeated here because submitting from the text field doesn't go through the
  // disabled save button. With an invalid amount nothing happens and the dialog stays open.
  const save = () => isValid && onSave(amount);
  const title = t('screens:portfolioAnalytics.grading.cost.label');
  return (
    <Modal visible={visible} onDismiss={onDismiss} aria-labelledby={titleId} className={styles.costDialog}>
      <CustomText as="h2" variant="title" id={titleId} className={dialogStyles.title}>
        {title}
      </CustomText>
      <div className={dialogStyles.content}>
        <TextField
          label={title}
          value={text}
          onChangeText={setText}
          inputMode="decimal"
          enterKeyHint="done"
          aria-describedby={hintId}
          onSubmit={save}
          autoFocus
        />
        <CustomText as="p" id={hintId} variant="caption" className={styles.costHint}>
          {t('screens:portfolioAnalytics.grading.cost.inCurrency', { currency: currencyCode })}
        </CustomText>
        <div className={styles.dialogActions}>
          {canClear && (
            <Button compact onPress={onClear}>
              {t('buttons.clear')}
            </Button>
          )}
          <Button compact onPress={onDismiss}>
            {t('buttons.cancel')}
          </Button>
          <Button compact mode="contained" disabled={!isValid} onPress={save}>
            {t('buttons.save')}
          </Button>
        </div>
      </div>
    </Modal>
  );
}
