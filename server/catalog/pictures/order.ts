import { drawCard, drawPortrait, drawSealed, drawSetLogo, drawSetSymbol } from './index.ts';

const DRAWN = {
  card: drawCard,
  portrait: drawPortrait,
  sealed: drawSealed,
  logo: drawSetLogo,
  symbol: drawSetSymbol,
};

type Kind = keyof typeof DRAWN;

/** A request to draw one picture, in a form that can be sent to a worker thread. */
export type Order<Of extends Kind = Kind> = {
  [Each in Of]: [kind: Each, face: Parameters<(typeof DRAWN)[Each]>[0]];
}[Of];

export const drawPicture = ([kind, face]: Order): Promise<Uint8Array> =>
  // The type checker can't see that `face` always fits `kind`.
  (DRAWN[kind] as (face: unknown) => Promise<Uint8Array>)(face);
