/**
 * Follows a feed of changes page by page. Each page goes in whole or not at all, together with the cursor up to which
 * the device is complete then, so that a run which breaks off is continued where it stopped.
 */
import { recordErrorOnce } from '@app/utils/logs';
import type { CategoryId } from '@formats/cardData';
import type { Queries } from '@platform/sqlite';
import { getWriterDb, readSyncState, withWriteLock, writeSyncState } from '../../db';
import { compareTimestamps } from '../../service/timestamps';
import { deltaUrl, fetchDeltaPage, type DeltaCall } from './call';

const MAX_PAGES = 50;

export interface DeltaRunResult {
  /** More changes wait; the next run goes on from here. */
  hitMaxPages: boolean;
  /** Somebody else moved the cursor, or the service's answers lead nowhere. */
  aborted?: true;
}

export interface DeltaRange {
  category: CategoryId;
  since: string;
  until: string;
  /** Fetches changes again that the device should have, and leaves the cursor alone. */
  repair: boolean;
}

export interface Feed {
  name: 'catalog' | 'values';
  call: DeltaCall;
  cursor: 'catalog_delta' | 'values_delta';
}

interface Paged {
  truncated: boolean;
  nextCursor: string | null;
}

/** Where a page stands in its run. */
export interface Place extends DeltaRange {
  feed: Feed;
  /** The cursor once the page is in, or null when the answer doesn't tell. */
  next: string | null;
  /** Nothing follows in this run: all is there, or the run has been long enough. */
  end: 'complete' | 'limit' | null;
}

export async function followFeed<Page extends Paged>(
  feed: Feed,
  range: DeltaRange,
  read: (answer: unknown) => Page,
  apply: (page: Page, place: Place) => Promise<void>,
): Promise<DeltaRunResult> {
  const { category, until, repair } = range;
  const aborted = (trouble?: string): DeltaRunResult => {
    if (trouble) recordErrorOnce(new Error(`[sync] ${feed.name} ${category}: ${trouble}`));
    return { hitMaxPages: false, aborted: true };
  };

  let { since } = range;
  for (let index = 0; index < MAX_PAGES; index++) {
    const page = read(await fetchDeltaPage(feed.call, deltaUrl(feed.call, category, since, until, repair)));
    const { next, trouble } = nextCursor(page, since, until);
    const complete = next === null || next === until;
    const end = complete ? 'complete' : index === MAX_PAGES - 1 ? 'limit' : null;
    try {
      await apply(page, { ...range, feed, since, next, end });
    } catch (error) {
      if (!(error instanceof MovedCursorError)) throw error;
      const stored = error.stored === null ? '(none)' : `"${error.stored}"`;
      const told = `since "${since}" is not the stored ${feed.cursor} cursor ${stored}; nothing applied`;
      return aborted(index === 0 && !repair ? told : undefined);
    }
    if (next === null) return aborted(trouble);
    if (next === until) return { hitMaxPages: false };
    since = next;
  }
  return { hitMaxPages: true };
}

/** From where the next page starts: `until` when there is none, null when the answer leads nowhere. */
export function nextCursor(
  { truncated, nextCursor: next }: Paged,
  since: string,
  until: string,
): { next: string | null; trouble?: string } {
  if (!truncated) return { next: until };
  if (!next) return { next: null };
  const advance = compareTimestamps(next, since);
  if (advance === null || advance <= 0)
    return { next: null, trouble: `nextCursor "${next}" does not advance past "${since}"; run stopped` };
  const beyond = compareTimestamps(next, until);
  return { next: beyond !== null && beyond >= 0 ? until : next };
}

/** Another install or update came in between: what was asked for no longer follows on what is there. */
class MovedCursorError extends Error {
  override name = 'MovedCursorError';

  constructor(readonly stored: string | null) {
    super('[sync] cursor moved by another writer');
  }
}

/** Writes a page and moves the cursor, all at once. */
export function commitPage<Result>(
  { category, feed, since, next, repair }: Place,
  write: (queries: Queries) => Promise<Result>,
): Promise<Result> {
  return withWriteLock(async () => {
    const writer = await getWriterDb();
    return writer.transaction(async (queries) => {
      const stored = await readSyncState(queries, category, feed.cursor);
      // A repair only wants the category to be installed.
      if (repair ? stored === null : stored !== since) throw new MovedCursorError(stored);
      const result = await write(queries);
      if (!repair && next !== null) await writeSyncState(queries, category, feed.cursor, next);
      return result;
    });
  });
}
