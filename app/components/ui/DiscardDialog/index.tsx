import { Dialog } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';
import { leaveQuestion } from '@app/lib/sheets/leave';
import { useLiveValue } from '@app/utils/liveValue';

interface Props {
  visible: boolean;
  /** Called also when the dialog is dismissed. */
  onKeep: () => void;
  onDiscard: () => void;
}

/** Asked when a link would close a sheet in which the user has typed something. Stands once, after the sheets. */
export function LeaveSheetsDialog() {
  const leave = useLiveValue(leaveQuestion);
  return (
    <DiscardDialog
      visible={leave !== null}
      onKeep={() => leaveQuestion.set(null)}
      onDiscard={() => leave?.()}
    />
  );
}

/** Asked before anything that was entered and not saved is thrown away. */
export function DiscardDialog({ visible, onKeep, onDiscard }: Props) {
  const { t } = useTranslation();
  return (
    <Dialog
      visible={visible}
      titleText={t('components.listModal.discardChangesTitle')}
      bodyText={t('components.listModal.discardChangesBody')}
      cancelText={t('components.listModal.discardChangesKeep')}
      confirmText={t('components.listModal.discardChangesDiscard')}
      destructive
      onDismiss={onKeep}
      confirm={onDiscard}
    />
  );
}
