import { Dialog } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';

interface Props {
  visible: boolean;
  /** Also when the question is left unanswered. */
  onKeep: () => void;
  onDiscard: () => void;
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
