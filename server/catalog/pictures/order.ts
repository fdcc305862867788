import { drawCard, drawPortrait, drawSealed, drawSetLogo, drawSetSymbol } from './index.ts';

const DRAWN = {
  card: drawCard,
  portrait: drawPortrait,
  sealed: drawSealed,
  logo: drawSetLogo,
  symbol: drawSetSymbol,
};

type Kind = keyof typeof DRAWN;

/** What to draw, as it can be sent to a thread. */
export type Order<Of extends Kind = Kind> = {
  [Each in Of]: [kind: Each, face: Parameters<(typeof DRAWN)[Each]>[0]];
}[Of];

export const drawPicture = ([kind, face]: Order): Promise<Uint8Array> =>
  // The two belong together, which the types can't follow.
  (DRAWN[kind] as (face: unknown) => Promise<Uint8Array>)(face);
