/** Reads what another collector shares page by page. What has come is shown at once, and grows while the rest comes. */
import { isGone, recordSocialFault, type Unavailable } from '@app/services/social';

/** Entries of one page. */
export const PAGE_LIMIT = 500;
/** Throttles the updates, since screens draw and value all entries anew with each. */
const PACE_MS = 300;

export interface Page<Entry> {
  readonly items: readonly Entry[];
  /** The id after which the next page begins. */
  readonly next: number | null;
}

/** Whether more is coming, all is there, the list is too long to be read whole, or a later page failed. */
export type More = 'loading' | 'done' | 'capped' | 'failed';

export type SharedLoad<Head, Entry> =
  | { readonly state: 'loading' | 'unavailable' | 'error' }
  | { readonly state: 'ok'; readonly head: Head; readonly items: readonly Entry[]; readonly more: More };

export interface SharedSource<Head, Entry, Answer extends Page<Entry> = Page<Entry>> {
  maxPages: number;
  read: (afterId: number | null) => Promise<Answer | Unavailable>;
  /** Gets the data that is shown above the entries, which may take a request of its own. */
  open: (first: Answer) => Head | Promise<Head | Unavailable>;
  /** Updates that data with what a later page says of it. */
  renew: (head: Head, later: Answer) => Head;
}

/** A page without entries is the last one, whatever it says. */
const nextAfter = ({ items, next }: Page<unknown>) => (items.length > 0 ? next : null);

/** Loads the pages one after the other until nobody wants them any more. Never fails. */
export async function loadShared<Head, Entry, Answer extends Page<Entry>>(
  { maxPages, read, open, renew }: SharedSource<Head, Entry, Answer>,
  isWanted: () => boolean,
  publish: (load: SharedLoad<Head, Entry>) => void,
): Promise<void> {
  let head: Head | undefined;
  let items: readonly Entry[] = [];
  try {
    const first = await read(null);
    const opened = first === 'unavailable' ? first : await open(first);
    if (first === 'unavailable' || opened === 'unavailable') return publish({ state: 'unavailable' });
    head = opened as Head;
    items = first.items;
    let after = nextAfter(first);
    publish({ state: 'ok', head, items, more: after === null ? 'done' : 'loading' });

    let publishedAt = Date.now();
    for (let pages = 2; after !== null && pages <= maxPages && isWanted(); pages++) {
      const page = await read(after);
      if (page === 'unavailable') return publish({ state: 'unavailable' });
      items = [...items, ...page.items];
      after = nextAfter(page);
      const more = after === null ? 'done' : pages === maxPages ? 'capped' : 'loading';
      if (more === 'loading' && Date.now() - publishedAt < PACE_MS) continue;
      publish({ state: 'ok', head: renew(head, page), items, more });
      publishedAt = Date.now();
    }
  } catch (error) {
    if (isGone(error)) return publish({ state: 'unavailable' });
    recordSocialFault(error);
    publish(head === undefined ? { state: 'error' } : { state: 'ok', head, items, more: 'failed' });
  }
}
