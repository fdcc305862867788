/*
 * Runs loadShared on scripted pages and compares what it publishes with the ids that it asks for.
 * A helper hands out prepared answers in order and keeps the last state, which a table of cases
 * checks. A separate test moves a fake clock to see which of the states in between are published.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import { SocialError, type Unavailable } from '@app/services/social';
import { loadShared, type Page, type SharedLoad } from './sharedPages';

type Answer = Page<number> | Unavailable | Error;

const page = (next: number | null, ...items: number[]): Page<number> => ({ items, next });
const gone = new SocialError('', 'private', '');
const cutOff = new SocialError('', 'network', '');

/** All that a screen is given, with three pages at most. */
async function load(answers: Answer[]) {
  const loads: SharedLoad<string, number>[] = [];
  const asked: (number | null)[] = [];
  await loadShared<string, number, Page<number>>(
    {
      maxPages: 3,
      async read(afterId: number | null) {
        asked.push(afterId);
        // Answers go by the number of calls, whatever id is asked for, so a wrong id shows up only
        // in the list of asked ids.
        const answer = answers[asked.length - 1]!;
        if (answer instanceof Error) throw answer;
        return answer;
      },
      // The two heads tell in the result whether the state came from the first page or was renewed
      // by a later one.
      open: () => 'first',
      renew: () => 'later',
    },
    () => true,
    (load) => loads.push(load),
  );
  return { asked, last: loads.at(-1) };
}

// In the capped case the third page still names a next id, but three pages are the limit, so the
// fourth answer is never read. A network error keeps the entries that came before it, while a
// 'private' one takes them away.
test.each<[string, Answer[], (number | null)[], SharedLoad<string, number>]>([
  ['one page', [page(null, 1)], [null], { state: 'ok', head: 'first', items: [1], more: 'done' }],
  ['an empty page', [page(9)], [null], { state: 'ok', head: 'first', items: [], more: 'done' }],
  [
    'an empty page at the end',
    [page(2, 1, 2), page(4)],
    [null, 2],
    { state: 'ok', head: 'later', items: [1, 2], more: 'done' },
  ],
  [
    'more pages than are read',
    [page(1, 1), page(2, 2), page(3, 3), page(null, 4)],
    [null, 1, 2],
    { state: 'ok', head: 'later', items: [1, 2, 3], more: 'capped' },
  ],
  [
    'a page that fails',
    [page(1, 1), cutOff],
    [null, 1],
    { state: 'ok', head: 'first', items: [1], more: 'failed' },
  ],
  ['a list that turns private meanwhile', [page(1, 1), gone], [null, 1], { state: 'unavailable' }],
  ['a first page that fails', [cutOff], [null], { state: 'error' }],
  ['a list that is gone', ['unavailable'], [null], { state: 'unavailable' }],
])('%s', async (_, answers, asked, last) => {
  expect(await load(answers)).toEqual({ asked, last });
});

test('later pages are shown at a pace, and none is asked for once nobody looks', async () => {
  vi.useFakeTimers();
  const shown: unknown[] = [];
  let asked = 0;
  await loadShared<string, number, Page<number>>(
    {
      maxPages: 60,
      async read() {
        asked++;
        // Each read takes 100 ms. Pages 2 and 3 come 100 and 200 ms after the first was published
        // and are held back; page 4 comes at 300 ms, which is no longer below the pace, and is
        // shown with all four entries.
        vi.advanceTimersByTime(100);
        return page(asked, asked);
      },
      open: () => '',
      renew: () => '',
    },
    () => asked < 7,
    (load) => shown.push(load.state === 'ok' && load.items.length),
  );
  vi.useRealTimers();
  expect({ shown, asked }).toEqual({ shown: [1, 4, 7], asked: 7 });
});
