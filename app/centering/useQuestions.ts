/*
 * Puts a confirmation in front of steps that lose centering work and carries out the answer. The
 * questions share one `confirm`, so the owner has to draw `dialog` for them to be seen. Answers go
 * to the session's controller, except the deletion of an opened card, which is handed to
 * `onDelete` with its id.
 */
import { useConfirmDialog } from '@app/components/ui/Dialog';
import { useTranslation } from '@app/lib/i18n';
import { deleteQuestion } from './SavedList';
import type { Centering } from './useCentering';

export type Questions = ReturnType<typeof useQuestions>;

/** What the user is asked before the card under review, or a photo of it, goes. */
export function useQuestions({ session, review }: Centering, onDelete: (id: string) => void) {
  const { t } = useTranslation();
  const { confirm, isOpenRef, dialog } = useConfirmDialog();
  const { controller } = session;
  return {
    isOpenRef,
    /** To be drawn by the owner. */
    dialog,

    /** Calls `andThen` once the card is saved or discarded. */
    askWhetherToSave: (andThen?: () => void) =>
      confirm({
        title: t('screens:centering.unsavedCardTitle'),
        body: t('screens:centering.unsavedCardMessage'),
        confirmText: t('screens:centering.save'),
        secondaryText: t('components.listModal.discardChangesDiscard'),
        secondaryDestructive: true,
        cancelText: t('screens:centering.cancel'),
        icon: 'content-save-alert-outline',
        async onConfirm() {
          // `andThen` runs only after a save that reports success; otherwise the caller doesn't
          // move on, and the card isn't discarded here.
          if (await controller.save()) andThen?.();
        },
        onSecondary() {
          controller.discard();
          andThen?.();
        },
      }),

    /** Asks only where both faces would have to be measured again. */
    discard() {
      // With only a front measured, `review.back` is empty and the card goes at once, without a
      // question.
      if (!review.front || !review.back) return controller.discard();
      confirm({
        title: t('screens:centering.discardCardConfirm'),
        body: t('screens:centering.discardCardMessage'),
        confirmText: t('components.listModal.discardChangesDiscard'),
        cancelText: t('components.listModal.discardChangesKeep'),
        icon: 'trash-can-outline',
        destructive: true,
        onConfirm: controller.discard,
      });
    },

    deleteOpen() {
      // The id is taken when the question is put, so a later change of the review can't turn the
      // answer on another card. Nothing is asked while a save runs.
      const { open, isSaving } = review;
      if (open && !isSaving) confirm({ ...deleteQuestion(t, 1), onConfirm: () => onDelete(open.id) });
    },

    deletePhoto: () =>
      confirm({
        title: t('screens:centering.deletePhotoConfirm'),
        body: t('screens:centering.deletePhotoMessage'),
        confirmText: t('screens:centering.delete'),
        cancelText: t('screens:centering.cancel'),
        icon: 'image-remove-outline',
        destructive: true,
        onConfirm: controller.dropBack,
      }),
  };
}
