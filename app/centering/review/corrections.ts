/** What the user corrects in a measured face: its lines, doubts and layout, step by step, and back again. */
import { clearEdited, confirmAmber } from '@app/lib/centering/faces';
import type { CardLayout } from '@app/lib/centering/geometry';
import { pushSnapshot, undoStep, type FaceState } from '@app/lib/centering/history';
import type { FaceId } from '@app/lib/centering/slotRule';
import { committed } from './face';
import { shownFace, type ReviewState } from './state';

export function createCorrections(review: ReviewState, onChange: () => void) {
  function update(id: FaceId, next: FaceState) {
    const face = review.value[id];
    if (!face) return;
    face.live.set(next);
    review.change({ [id]: { ...face, history: pushSnapshot(face.history, next) } });
    onChange();
  }

  return {
    /** The editor has finished a change of the lines. */
    edited(id: FaceId) {
      const face = review.value[id];
      if (face) update(id, { ...face.live.value, layout: committed(face).layout });
    },

    resetLines() {
      const face = shownFace(review.value);
      if (!face) return;
      update(face.meta.face, {
        lines: face.meta.detectedLines,
        flags: clearEdited(face.live.value.flags),
        layout: face.meta.detectedLayout,
      });
    },

    confirmAll() {
      const face = shownFace(review.value);
      if (!face) return;
      const flags = confirmAmber(committed(face).flags);
      if (flags !== committed(face).flags) update(face.meta.face, { ...committed(face), flags });
    },

    undo() {
      const face = shownFace(review.value);
      const step = face && undoStep(face.history);
      if (!step) return;
      face.live.set(step.restored);
      review.change({ [face.meta.face]: { ...face, history: step.history } });
      onChange();
    },

    /** Of the face that is shown, unless another is named. */
    chooseLayout(layout: CardLayout, id = shownFace(review.value)?.meta.face) {
      const face = id && review.value[id];
      if (face && committed(face).layout !== layout) update(id, { ...committed(face), layout });
    },
  };
}
