/*
 * Lets each border be widened or narrowed without dragging. Arrow keys on the slider and clicks on
 * the two buttons end in the same function, which moves only the inner line and leaves the outer
 * one in place. It writes the moved lines to the face's live value, marks that side as edited and
 * then tells the parent. The ratios shown are read from the committed face.
 */
import type { KeyboardEvent } from 'react';
import { axisSides, layoutAxes, SIDES, translateLine, type Side } from '@app/lib/centering/geometry';
import type { FaceId } from '@app/lib/centering/slotRule';
import { formatFace } from '@app/lib/centering/faces';
import { spokenAxis } from '@app/lib/centering/spoken';
import { useTranslation } from '@app/lib/i18n';
import { committed, type ReviewedFace } from '../review/face';
import styles from './Editor.module.css';

const STEP_MM = 0.1;
/** Which way the inner line moves when the border grows. */
const WIDENS: Readonly<Record<Side, 1 | -1>> = { top: 1, left: 1, bottom: -1, right: -1 };

/**
 * Up and right widen whichever border has the focus; WIDENS turns that into a direction on the
 * picture.
 */
const KEYS: Readonly<Record<string, 1 | -1>> = { ArrowUp: 1, ArrowRight: 1, ArrowDown: -1, ArrowLeft: -1 };

interface Props {
  face: ReviewedFace;
  onEdited: (face: FaceId) => void;
}

/** Each border as a control that keys and screen readers can turn, in tenths of a millimetre. */
export function SideAdjusters({ face, onEdited }: Props) {
  const { t } = useTranslation();
  const { layout, segments } = formatFace(committed(face));
  const axes = layoutAxes(layout);

  function widen(side: Side, way: 1 | -1) {
    const { lines, flags } = face.live.value;
    const line = `inner_${side}` as const;
    // Widening the bottom border gives -1 * 1 * 0.1, so its inner line moves by -0.1 mm, away from
    // the bottom edge; for the top border it is +0.1 mm.
    const moved = translateLine(lines, line, WIDENS[side] * way * STEP_MM, face.meta);
    // A line that comes back unchanged must not mark the side as edited or report an edit.
    if (moved[line].a === lines[line].a && moved[line].b === lines[line].b) return;
    face.live.set({ lines: moved, flags: { ...flags, [side]: { ...flags[side], edited: true } }, layout });
    onEdited(face.meta.face);
  }

  function turn(side: Side, event: KeyboardEvent) {
    const way = KEYS[event.key];
    // Other keys keep their normal effect, so Tab still moves on. For arrows the default is
    // prevented, or the page could scroll too.
    if (!way) return;
    event.preventDefault();
    widen(side, way);
  }

  return SIDES.map((side) => {
    // Opposite sides share one axis and therefore one ratio, so left and right announce the same
    // value.
    const index = axisSides(axes[0]).includes(side) ? 0 : 1;
    const text = segments.ratios[index].text;
    const name = t('screens:centering.a11y.adjustSide', { side: t(`screens:centering.a11y.sides.${side}`) });
    return (
      <div key={side} role="group" aria-label={name} className={styles.side} data-side={side}>
        <div
          role="slider"
          tabIndex={0}
          className={styles.adjuster}
          aria-label={name}
          aria-description={t('screens:centering.a11y.adjustSideHint')}
          aria-valuenow={Number.parseInt(text, 10) || 0}
          aria-valuetext={spokenAxis(t, axes[index], text)}
          onKeyDown={(event) => turn(side, event)}
        />
        {/* Not every screen reader can turn a slider, and nobody can by voice. Keys have the slider. */}
        {([1, -1] as const).map((way) => (
          <button
            key={way}
            type="button"
            tabIndex={-1}
            className={styles.step}
            onClick={() => widen(side, way)}
          >
            {t(`screens:centering.a11y.${way > 0 ? 'widen' : 'narrow'}`)}
          </button>
        ))}
      </div>
    );
  });
}
