/** The statistics of saved faces, by which the makers see where the measuring fails. */
import { track, type CenteringSaveEntry } from '@app/lib/toolTelemetry';
import { SIDES, type LineSet, type Side } from './geometry';
import type { CenteringEntry, CenteringFace } from './storage';

type Source = CenteringSaveEntry['source'];

function movedBy(one: LineSet, other: LineSet, side: Side): number {
  const moves = (['outer', 'inner'] as const).flatMap((kind) => {
    const [line, detected] = [one[`${kind}_${side}`], other[`${kind}_${side}`]];
    return [Math.abs(line.a - detected.a), Math.abs(line.b - detected.b)];
  });
  return Math.round(Math.max(...moves) * 10) / 10;
}

export const saveEntryOf = (face: CenteringFace, source: Source, matched: boolean): CenteringSaveEntry => ({
  face: face.face,
  design: face.design,
  layout: face.layout,
  layout_changed: face.layout !== face.detectedLayout,
  lock_kind: face.lockKind,
  source,
  matched,
  sides: SIDES.map((side) => ({
    edit_mm: movedBy(face.lines, face.detectedLines, side),
    ...face.flags[side],
  })),
});

/** Gathers one fact a saved face, since only how it was left counts. */
export function createSaveCollector() {
  const facts = new Map<string, { rowId: string; entry: CenteringSaveEntry }>();
  return {
    noteWritten(row: CenteringEntry, sources: Readonly<Record<'front' | 'back', Source>>) {
      for (const face of [row.front, row.back]) {
        if (!face) continue;
        const entry = saveEntryOf(face, sources[face.face], row.match !== undefined);
        facts.set(`${row.id}:${face.face}`, { rowId: row.id, entry });
      }
    },
    /** Leaves out results that are still being written. */
    report(isPending: (rowId: string) => boolean) {
      for (const [key, { rowId, entry }] of [...facts]) {
        if (isPending(rowId)) continue;
        facts.delete(key);
        track({ k: 'cc_save', entry });
      }
    },
  };
}
