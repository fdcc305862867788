/*
 * Lets the user choose by which of two layouts a face is judged, and shows the ratios that each
 * would give. Both come from the same measured lines and flags, so choosing moves no line. The
 * face decides whether the dialog is open, while the layout only marks the current choice. A
 * choice goes to the parent through onChoose, and closing is a separate step.
 */
import { Button } from '@app/components/ui/Button';
import { DialogIcon } from '@app/components/ui/Dialog/DialogIcon';
import { Modal } from '@app/components/ui/Modal';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { axisLabel, layoutAxes, type CardLayout } from '@app/lib/centering/geometry';
import type { FaceState } from '@app/lib/centering/history';
import { formatRatios, readoutSegments } from '@app/lib/centering/readout';
import { spokenAxis } from '@app/lib/centering/spoken';
import { useTranslation } from '@app/lib/i18n';
import styles from './EreaderLayoutModal.module.css';

interface Props {
  /** The face as it was when the dialog opened; null closes it. */
  face: FaceState | null;
  /**
   * The layout in force, which may change while the dialog is open; the ratios of both options
   * stay as they are.
   */
  layout: CardLayout;
  /**
   * Pressing the option that is already checked calls this too.
   */
  onChoose: (layout: CardLayout) => void;
  onClose: () => void;
}

/** How a card with wide left and bottom borders is judged. */
export function EreaderLayoutModal({ face, layout, onChoose, onClose }: Props) {
  const { t } = useTranslation();
  // Makes one radio button. May only be called where the face isn't null, as in the dialog's
  // content below, since it reads the lines without a check.
  const option = (value: CardLayout, name: string, caution?: string) => {
    const { ratios } = readoutSegments(face!.lines, face!.flags, value);
    // Pairs axes and ratios by position: the first axis is spoken with the first ratio. Both have
    // to be made from the same layout, or a screen reader would name the wrong borders.
    const spoken = layoutAxes(value).map((axis, at) => spokenAxis(t, axis, ratios[at]!.text));
    return (
      <Pressable
        role="radio"
        aria-checked={value === layout}
        accessibilityLabel={[name, ...spoken, caution].filter(Boolean).join('. ')}
        className={styles.option}
        onPress={() => onChoose(value)}
      >
        <strong>{name}</strong>
        <CustomText tabular>{formatRatios(face!.lines, face!.flags, value)}</CustomText>
        {caution && <CustomText className={styles.caution}>{caution}</CustomText>}
      </Pressable>
    );
  };
  return (
    <Modal visible={face !== null} onDismiss={onClose} aria-labelledby="centering-ereader">
      {face && (
        <div className={styles.content}>
          <DialogIcon name="dots-grid" color="var(--primary)" />
          <CustomText as="h2" variant="title" id="centering-ereader">
            {t('screens:centering.ereader.title')}
          </CustomText>
          <div className={styles.diagram} aria-hidden>
            <span className={styles.card} />
            <span>
              <span className={styles.wide}>{axisLabel('lb')}</span>
              <span className={styles.narrow}>{axisLabel('tr')}</span>
            </span>
          </div>
          <CustomText>{t('screens:centering.ereader.body')}</CustomText>
          <div role="radiogroup" aria-label={t('screens:centering.ereader.title')} className={styles.options}>
            {option('ereader', t('screens:centering.ereader.gradeEreader'))}
            {option(
              'standard',
              t('screens:centering.ereader.gradeStandard'),
              t('screens:centering.ereader.standardCaution'),
            )}
          </div>
          <Button mode="contained" className={styles.done} onPress={onClose}>
            {t('screens:centering.done')}
          </Button>
        </div>
      )}
    </Modal>
  );
}
