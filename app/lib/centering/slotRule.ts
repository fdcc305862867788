/** Which face of the card is being measured: 0 is the card's first face, 1 the back after a front. */
import { DESIGNS, type MeasuredFrame } from '@platform/vision/centering';

export type TargetSlot = 0 | 1;
export const FACES = ['front', 'back'] as const;
export type FaceId = (typeof FACES)[number];

/** After a front anything is the back, also where it isn't known as one. */
export const lockFace = (slot: TargetSlot, isBack: boolean): FaceId =>
  isBack || slot === 1 ? 'back' : 'front';

const BACK_SLOT_KEY = 100;

/** A key that is the same for all pictures of one face. */
export const captureKey = (slot: TargetSlot, { design }: Pick<MeasuredFrame, 'design'>): number =>
  slot * BACK_SLOT_KEY + (design ? 1 + DESIGNS.indexOf(design) : 0);
