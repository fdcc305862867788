/*
 * Shows the figures of one face by two separate routes. React renders the labels with empty cells,
 * and a layout effect writes text and colour straight into those cells at each change of the live
 * value, so a drag needs no render here. The spoken label is built from the committed state while
 * rendering. Cells and figures are matched by position alone, so both must keep the same order:
 * the ratios of the axes first, then the sides.
 */
import { useLayoutEffect, useRef } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { bandColor } from '@app/lib/centering/colors';
import { formatFace } from '@app/lib/centering/faces';
import { axisLabel, layoutAxes, SIDES } from '@app/lib/centering/geometry';
import { readoutSegments, SIDE_KEYS } from '@app/lib/centering/readout';
import { spokenAngle, spokenAxis } from '@app/lib/centering/spoken';
import { useTranslation } from '@app/lib/i18n';
import { committed, type ReviewedFace } from '../review/face';
import styles from './Readout.module.css';

/** The ratios and angles. They follow a line while it is dragged; what is spoken waits until it is let go. */
export function FaceValues({ face }: { face: ReviewedFace }) {
  const { t, currentLanguage } = useTranslation();
  const box = useRef<HTMLDivElement>(null);
  // The layout comes from the committed state too, so the number of axes cannot change in the
  // middle of a drag.
  const { layout, segments, uncertain } = formatFace(committed(face));
  const axes = layoutAxes(layout);

  const { live } = face;
  useLayoutEffect(() => {
    // The query returns cells in document order, so moving the angles above the ratios in the
    // markup would put figures into the wrong cells.
    const cells = [...box.current!.querySelectorAll<HTMLElement>('[data-cell]')];
    const write = () => {
      const { lines, flags } = live.value;
      const { ratios, angles } = readoutSegments(lines, flags, layout);
      // With two axes, places 0 and 1 are ratios and the first side is at place 2.
      const shown = [...ratios, ...SIDES.map((side) => angles[side])];
      for (const [at, { text, band }] of shown.entries()) {
        const cell = cells[at]!;
        // Most moves change no figure, and a new text would have the page laid out anew.
        if (cell.textContent !== text) cell.textContent = text;
        cell.style.color = bandColor(band);
      }
    };
    // The cells are rendered empty and would stay so until the first move without this call.
    write();
    return live.watch(write);
  }, [live, layout]);

  const spoken = [
    t(`screens:centering.${face.meta.face}`),
    ...axes.map((axis, at) => spokenAxis(t, axis, segments.ratios[at]!.text)),
    ...SIDES.map((side) => spokenAngle(t, side, segments.angles[side].text, currentLanguage)),
    uncertain && t('screens:centering.uncertain'),
  ];
  return (
    <div ref={box} role="img" aria-label={spoken.filter(Boolean).join('. ')} data-testid="centering-values">
      <div className={styles.ratios}>
        {axes.map((axis) => (
          <span key={axis} className={styles.ratio}>
            <span className={styles.key}>{axisLabel(axis)}</span>
            <span data-cell={axis} className={styles.figure} />
          </span>
        ))}
      </div>
      <div className={styles.angles}>
        <MaterialDesignIcons name="angle-acute" size={14} className={styles.key} />
        {SIDES.map((side) => (
          <span key={side}>
            <span className={styles.key}>{SIDE_KEYS[side]}</span> <span data-cell={side} />
          </span>
        ))}
      </div>
    </div>
  );
}
