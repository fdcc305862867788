/*
 * Asks for a new quantity in a small dialog. Typed text is cut down to at most two digits,
 * checked, and handed to the caller as a number, followed by the dismissal. The scanner is paused
 * while the dialog is visible.
 */
import { useState } from 'react';
import { usePausedScanner } from '@app/components/scans/usePausedScanner';
import { Dialog } from '@app/components/ui/Dialog';
import { TextField } from '@app/components/ui/TextField';
import { useTranslation } from '@app/lib/i18n';
import { digitsIn } from '@app/utils/typedDigits';
import styles from './QtyInputModal.module.css';

interface Props {
  visible: boolean;
  initialQty: number;
  onDismiss: () => void;
  /** A whole number from 1 to 99; the dialog closes by itself. */
  onSubmit: (quantity: number) => void;
}

export function QtyInputModal({ visible, initialQty, onDismiss, onSubmit }: Props) {
  const { t } = useTranslation();
  usePausedScanner(visible);
  const [text, setText] = useState(String(initialQty));
  const [wasVisible, setWasVisible] = useState(visible);
  // State outlives a dismissal, so reopening must restore the number: open at 4, type 12, dismiss,
  // reopen, and 4 is back. wasVisible has to be set here, or each render would set state again
  // without end.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setText(String(initialQty));
  }

  function submit() {
    const quantity = Number(text);
    // An emptied field counts as 0. The field's own submit key comes here too, past the disabled
    // button.
    if (quantity < 1) return;
    onSubmit(quantity);
    onDismiss();
  }

  const title = t('components.bottomSheetCards.quantity');
  return (
    <Dialog
      visible={visible}
      maxWidth={280}
      titleText={title}
      confirmText={t('buttons.save')}
      confirmDisabled={Number(text) < 1}
      confirm={submit}
      onDismiss={onDismiss}
    >
      <TextField
        label={title}
        value={text}
        onChangeText={(typed) => setText(digitsIn(typed).slice(0, 2))}
        onSubmit={submit}
        inputMode="numeric"
        enterKeyHint="done"
        autoFocus
        // Typing replaces the number.
        onFocus={(event) => event.currentTarget.select()}
        className={styles.field}
      />
    </Dialog>
  );
}
