/** Which of the user's lists others see without their name and description, after reports. */
import type { ListRecord } from '@app/lib/userData/records';
import type { PublicListSummary } from '@app/services/social';

type Lists = ReadonlyMap<string, Pick<ListRecord, 'name' | 'description'>>;
/** The withheld name and description of each list. */
export type Withheld = ReadonlyMap<string, string>;

const NONE: ReadonlySet<string> = new Set();

const wordsOf = ({ name, description }: Pick<ListRecord, 'name' | 'description'>) =>
  `${name}\u0000${description}`;

/** The name and description that a list has after moderators have removed its own. */
const CLEARED = wordsOf({ name: 'Untitled list', description: '' });

export const withheldWords = (
  summaries: readonly Pick<PublicListSummary, 'id' | 'textHidden'>[],
  lists: Lists,
): Withheld =>
  new Map(
    summaries.flatMap(({ id, textHidden }) => {
      const list = textHidden && lists.get(String(id));
      return list ? [[String(id), wordsOf(list)]] : [];
    }),
  );

/** Others see a list's words again as soon as the user has found new ones. */
export function stillHidden(withheld: Withheld, lists: Lists): ReadonlySet<string> {
  const hidden = [...withheld].filter(([id, words]) => {
    const list = lists.get(id);
    return list && [words, CLEARED].includes(wordsOf(list));
  });
  return hidden.length > 0 ? new Set(hidden.map(([id]) => id)) : NONE;
}
