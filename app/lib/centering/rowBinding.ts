/** The saved result that the editor writes to, and what of it was last handed on to be stored. */
import type { FaceId } from './slotRule';
import type { CenteringEntry } from './storage';

export type CenteringRowBinding = CenteringEntry;

type Faces = Pick<CenteringEntry, 'front' | 'back'>;

/** A face that isn't at hand stays as it was, and so does the match that belongs to a stored front. */
export function snapshotFor(
  binding: CenteringRowBinding,
  held: Faces,
  match: CenteringEntry['match'],
): CenteringEntry | null {
  const front = held.front ?? binding.front;
  const back = held.back ?? binding.back;
  if (!front && !back) return null;
  const shown = !held.front && front ? binding.match : match;
  return { id: binding.id, createdAt: binding.createdAt, front, back, ...(shown && { match: shown }) };
}

export const dropFace = (binding: CenteringRowBinding, face: FaceId): CenteringRowBinding => ({
  ...binding,
  [face]: null,
});
