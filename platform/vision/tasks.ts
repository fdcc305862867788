/** The worker's tasks. Each takes and gives plain data, since it runs on another thread than its callers. */
import { greyOf, hashPicture } from '@formats/pictureHash';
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
import { measureCard, type MeasuredFrame } from './centering/measure';
import { cutCard, WARP_IMAGE_H, WARP_IMAGE_W, warpCardImage } from './centering/warp';
import { CardTracker, nameCards, likelyOutlines, readScene, type Pixels } from './detector';
import { HashIndex, type PackedHashes } from './hashIndex';
import { loadOpenCv, type OpenCv } from './opencv';
import { encode, FINEST, readPixels } from './pixels';

const index = new HashIndex();
const tracker = new CardTracker(index);
let cv: OpenCv | undefined;

/** The picture that was measured last: a card is only laid flat once it has been held long enough. */
let measured: Pixels | undefined;

export const tasks = {
  /** Loads OpenCV; resolves once pictures can be looked at. */
  async prepare(): Promise<void> {
    cv ??= await loadOpenCv();
  },

  replaceHashes(hashes: PackedHashes): number {
    tracker.forget();
    return index.replace(hashes);
  },

  /** The cards in view are found and named anew. */
  forget: (): void => tracker.forget(),

  matchHashes: (hashes: readonly HashPair[], limits: MatchLimits): Match[][] =>
    hashes.map((hash) => index.match(hash, limits)),

  async detect(picture: Picture, wish: DetectionWish): Promise<DetectedCard[]> {
    cv ??= await loadOpenCv();
    const pixels = readPixels(picture);
    const { width, height } = pixels;
    const scene = readScene(cv, pixels);
    const found = wish.isLive ? tracker.look(scene, wish) : nameCards(scene, index, wish);
    return found
      .filter(({ prints, sure }) => prints || sure >= wish.minConfidence)
      .map(({ corners: [a, b, c, d], hash, prints = [], sure }) => {
        const share = ([x, y]: readonly [number, number]) => [x / width, y / height] as const;
        return {
          corners: [share(a), share(b), share(c), share(d)],
          confidence: sure,
          ...hash,
          matches: prints,
        };
      });
  },

  /** Measures the card in the picture; `near` is where it was a moment ago. */
  async measure(picture: Picture, near: Quad | null): Promise<MeasuredFrame | null> {
    cv ??= await loadOpenCv();
    measured = readPixels(picture, FINEST);
    const { width, height } = measured;
    const before = near?.map(([x, y]) => [x * width, y * height]) as unknown as Quad | undefined;
    return (
      (before && measureCard(measured, [before])) ??
      measureCard(measured, likelyOutlines(readScene(cv, measured), 3))
    );
  },

  /** The card with these corners in the picture that was measured last, laid flat. */
  async flatten(corners: Quad): Promise<FlatCard> {
    if (!measured) throw new Error('No picture has been measured');
    const { width, height } = measured;
    const flat = warpCardImage(measured, corners.map(([x, y]) => [x * width, y * height]) as unknown as Quad);
    const card = cutCard(flat);
    const grey = greyOf(card.pixels, card.width, card.height);
    const turned = { ...grey, pixels: Array.from(grey.pixels).reverse() };
    const hashes = [hashPicture(grey), hashPicture(turned)];
    return { ...(await encode(flat, WARP_IMAGE_W, WARP_IMAGE_H)), hashes };
  },
};

export type Tasks = typeof tasks;
