/** Pictures of cards, sealed products and sets. Each is drawn when it is first requested, and then cached. */
import { cardById, setById } from './cards/catalogue.ts';
import { cardFace, sealedFace, setFace } from './faces.ts';
import { draw } from './pictures/workerPool.ts';

/** The size of the cache, some 100 MB: cards that many collectors look at on one day are drawn once. */
const KEPT = 3000;

export class Assets {
  readonly #drawn = new Map<string, Promise<Uint8Array>>();

  /** Returns a picture as WebP; undefined when nothing in the catalogue has this path. */
  async picture(path: string): Promise<Uint8Array | undefined> {
    let picture = this.#drawn.get(path);
    if (!picture) {
      picture = pictureOf(path);
      if (!picture) return undefined;
      picture.catch(() => this.#drawn.delete(path));
    }
    // Moves the picture to the end of the map, whose first entry is the one not used for longest (LRU cache).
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
