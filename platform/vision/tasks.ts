/** What the worker can do. Each task takes and gives plain data, since it runs on another thread than its callers. */
import type { DetectedCard, DetectionWish, HashPair, Match, MatchLimits, Picture } from './cards';
import { findCards, readScene } from './detector';
import { HashIndex, type PackedHashes } from './hashIndex';
import { loadOpenCv, type OpenCv } from './opencv';
import { readPixels } from './pixels';

const index = new HashIndex();
let cv: OpenCv | undefined;

export const tasks = {
  /** Done once pictures can be looked at. */
  async prepare(): Promise<void> {
    cv ??= await loadOpenCv();
  },

  replaceHashes: (hashes: PackedHashes): number => index.replace(hashes),

  matchHashes: (hashes: readonly HashPair[], limits: MatchLimits): Match[][] =>
    hashes.map((hash) => index.match(hash, limits)),

  async detect(picture: Picture, wish: DetectionWish): Promise<DetectedCard[]> {
    cv ??= await loadOpenCv();
    const pixels = readPixels(picture);
    const { width, height } = pixels;
    const found = findCards(readScene(cv, pixels), index, wish, wish.maxCards);
    return found
      .filter(({ nearest, sure }) => nearest || sure >= wish.minConfidence)
      .map(({ corners: [a, b, c, d], hash, nearest, sure }) => {
        const share = ([x, y]: readonly [number, number]) => [x / width, y / height] as const;
        return {
          corners: [share(a), share(b), share(c), share(d)],
          confidence: sure,
          ...hash,
          matches: nearest ? index.match(hash, wish) : [],
        };
      });
  },
};

export type Tasks = typeof tasks;
