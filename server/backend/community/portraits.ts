/**
 * The profile photos of made-up collectors: each shows its owner's favourite species. A photo is drawn when it is first
 * requested, since drawing two hundred would keep a new server busy.
 */
import type { CardService } from '../../catalog/index.ts';
import type { Database } from '../database.ts';

/** The storage path that a profile has for its photo. */
export const portraitOf = (userId: string): string => `avatars/${userId}/portrait.webp`;

const PORTRAIT = /^object\/public\/avatars\/([0-9a-f-]{36})\/portrait\.webp$/;
const LASTING = 'public, max-age=31536000';

export class Portraits {
  readonly #database: Database;
  readonly #draw: CardService['portrait'];

  constructor(database: Database, draw: CardService['portrait']) {
    this.#database = database;
    this.#draw = draw;
  }

  /** Answers a request for such a photo, and returns undefined for any other path. */
  async answer(path: string): Promise<Response | undefined> {
    const [, userId] = PORTRAIT.exec(path) ?? [];
    if (!userId) return undefined;
    const { rows } = await this.#database.query<{ favorite_pokemon: number }>(
      `select favorite_pokemon from public.users join private.made_up_collectors on user_id = id
       where id::text = $1 and image = $2`,
      [userId, portraitOf(userId)],
    );
    const picture = rows[0] && (await this.#draw(rows[0].favorite_pokemon, parseInt(userId.slice(0, 8), 16)));
    return (
      picture &&
      new Response(Uint8Array.from(picture), {
        headers: { 'content-type': 'image/webp', 'cache-control': LASTING },
      })
    );
  }
}
