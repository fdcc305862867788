/** The pictures of cards, sealed products and sets, drawn when somebody looks at them. */
import { cardById, setById } from './cards/catalogue.ts';
import { cardFace, sealedFace, setFace } from './faces.ts';
import { draw } from './pictures/studio.ts';

/** Some 100 MB: what many collectors look at on one day is drawn once. */
const KEPT = 3000;

export class Assets {
  readonly #drawn = new Map<string, Promise<Uint8Array>>();

  /** Nothing for a path that no row of the catalogue names. */
  async picture(path: string): Promise<Uint8Array | undefined> {
    let picture = this.#drawn.get(path);
    if (!picture) {
      picture = pictureOf(path);
      if (!picture) return undefined;
      picture.catch(() => this.#drawn.delete(path));
    }
    // The ones not looked at for longest make room.
    this.#drawn.delete(path);
    this.#drawn.set(path, picture);
    if (this.#drawn.size > KEPT) this.#drawn.delete(this.#drawn.keys().next().value!);
    return picture;
  }
}

function pictureOf(path: string): Promise<Uint8Array> | undefined {
  const [, kind, number, mark] = /^(cards|sealed|sets)\/(\d+)(\/logo|\/symbol)?\.webp$/.exec(path) ?? [];
  if (kind === 'sets') {
    const set = mark && setById(Number(number));
    return set ? draw([mark === '/logo' ? 'logo' : 'symbol', setFace(set)]) : undefined;
  }
  const card = mark ? undefined : cardById(Number(number));
  if (!card?.hasPicture || card.sealed !== (kind === 'sealed')) return undefined;
  return draw(card.sealed ? ['sealed', sealedFace(card)] : ['card', cardFace(card)]);
}
