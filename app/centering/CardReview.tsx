/** The card under review: its values, its photo with the lines, and the dialogs about its layout and its name. */
import { useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { MatchPickerModal } from '@app/components/scans/MatchPicker';
import { MultiMatchChooser } from '@app/components/scans/MultiMatchChooser';
import { peekItem } from '@app/lib/catalog/itemCache';
import { CATEGORY_REGION } from '@app/lib/catalog/regions';
import type { FaceState } from '@app/lib/centering/history';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import styles from './CenteringTool.module.css';
import { CenteringEditor } from './Editor';
import { EditorButtons } from './EditorButtons';
import { EreaderLayoutModal } from './EreaderLayoutModal';
import { Readout } from './Readout';
import { committed } from './review/face';
import { NO_CARDS, shownFace, shownMatch } from './review/state';
import type { Centering } from './useCentering';
import type { Questions } from './useQuestions';

interface Props {
  centering: Centering;
  questions: Questions;
  /** Leaves an opened result. */
  onDone: () => void;
}

/** Stays mounted while the camera measures, so that a dialog that leads back to the camera can fade out. */
export function CardReview({ centering, questions, onDone }: Props) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const region = useAppState(({ listReducer }) => listReducer.region);
  // The reset further down runs during rendering and not in an effect, so React renders again
  // before the old value reaches the screen. Its test of linesHidden keeps it from looping: once
  // the flag is false, the condition fails.
  const [linesHidden, setLinesHidden] = useState(false);
  const [isPicking, setPicking] = useState(false);
  // The committed face as it was when the layout dialog was asked for; null keeps the dialog
  // closed. The dialog's current layout is read from the face on each render instead, so it
  // follows a choice made there.
  const [ereader, setEreader] = useState<FaceState | null>(null);
  const { host, session, review, isActive } = centering;
  const { controller } = session;
  // Can be missing. Then the readout, editor and buttons are left out, and the layout dialog falls
  // back to 'standard'.
  const face = shownFace(review);
  const match = shownMatch(review);
  // The lookup can come back empty, for instance when no card is matched. The picker then starts
  // in the region of the user's list and not in that of the card's category.
  const matched = peekItem(match?.id);
  // Shared by the picker and the chooser. It only navigates: isPicking stays true, so the picker
  // isn't closed by looking at a card.
  const openCard = (itemId: string) => navigate('Card', { itemId });

  // Hidden lines are shown again for the next card.
  if (linesHidden && (review.isLive || !isActive || !host.focused)) setLinesHidden(false);

  // Only the review itself depends on there being a face. The dialogs are rendered in every state
  // and are closed through their props: a null face, visible as false, or NO_CARDS while the
  // camera is live.
  return (
    <>
      {!review.isLive && face && (
        <div className={styles.review}>
          <Readout
            controller={controller}
            review={review}
            linesHidden={linesHidden}
            onToggleLines={() => setLinesHidden(!linesHidden)}
            onEditMatch={() => setPicking(true)}
            onDeletePhoto={questions.deletePhoto}
            onOpenEreader={() => setEreader(committed(face))}
          />
          <CenteringEditor face={face} linesHidden={linesHidden} onEdited={controller.edited} />
          <EditorButtons
            controller={controller}
            review={review}
            onDelete={questions.deleteOpen}
            onDiscard={questions.discard}
            onDone={onDone}
          />
        </div>
      )}
      <EreaderLayoutModal
        face={ereader}
        layout={face ? committed(face).layout : 'standard'}
        onChoose={controller.chooseLayout}
        onClose={() => setEreader(null)}
      />
      <MatchPickerModal
        visible={isPicking}
        current={match}
        initialRegion={matched ? CATEGORY_REGION[matched.categoryId] : region}
        onClose={() => setPicking(false)}
        onResult={(result) => {
          // Closes the picker first, without waiting for the card to be chosen. Removing the match
          // is the same as choosing null, as skipping in the chooser does.
          setPicking(false);
          if (result.kind === 'remove') controller.choose(null);
          else void controller.chooseCard(result.cardId);
        }}
        onOpenCard={openCard}
      />
      <MultiMatchChooser
        matchIds={review.isLive ? NO_CARDS : review.candidates}
        onSelect={(id) => void controller.chooseCard(id)}
        onSkip={() => controller.choose(null)}
        onRescan={() => controller.rescan('front')}
        closeConfirmBody={t('screens:centering.match.skipBody')}
        onCloseConfirmed={() => controller.choose(null)}
        onOpenCard={openCard}
      />
    </>
  );
}
