/**
 * Seeing cards in pictures, in a worker with OpenCV. It is loaded with the first call: several megabytes, and seconds
 * until it is ready.
 */
import type {
  DetectedCard,
  DetectionWish,
  FlatCard,
  HashPair,
  Match,
  MatchLimits,
  Picture,
  Quad,
} from './cards';
import type { MeasuredFrame } from './centering/measure';
import { packHashes, type HashEntry, type PackedHashes } from './hashIndex';
import { callWorker, endWorker, markLoaded, onWorkerStart } from './workerClient';

export type * from './cards';
export type { HashEntry } from './hashIndex';

export const vision = {
  /** False where the browser can't look at pictures on another thread. */
  isAvailable: 'OffscreenCanvas' in globalThis && 'WebAssembly' in globalThis,

  /** Loads OpenCV; resolves once a picture is looked at without further waiting. */
  prepare: (): Promise<void> => callWorker('prepare', []).then(markLoaded),

  /** Transfers the picture to the worker. */
  detect: (picture: Picture, wish: DetectionWish): Promise<DetectedCard[]> =>
    callWorker('detect', [picture, wish], [picture.image]),

  /** Takes the picture over and measures the card in it; `near` is where it was a moment ago. Null: there is none. */
  measure: (picture: Picture, near: Quad | null = null): Promise<MeasuredFrame | null> =>
    callWorker('measure', [picture, near], [picture.image]),

  /** The card with these corners in the picture that was measured last, laid flat. */
  flatten: (corners: Quad): Promise<FlatCard> => callWorker('flatten', [corners]),

  /** Has the cards in view found and named anew, as if they had just come. */
  forget: (): void => void callWorker('forget', []).catch(() => {}),

  /** Gives its memory back until it is next wanted. */
  release: endWorker,
};

let hashes: PackedHashes | undefined;
const sendHashes = () => callWorker('replaceHashes', [hashes!]);
onWorkerStart(() => hashes && void sendHashes().catch(() => {}));

/** The cards that can be recognised. They outlive the worker. */
export const hashStore = {
  /** Puts these in the place of all others; returns how many there are. */
  async replaceEntries(entries: readonly HashEntry[]): Promise<number> {
    hashes = packHashes(entries);
    return sendHashes();
  },

  /** For each hash the cards that it may belong to, best first. */
  matchDetections: (wanted: readonly HashPair[], limits: MatchLimits): Promise<Match[][]> =>
    callWorker('matchHashes', [wanted, limits]),
};
