// What screens see of the catalogue while it changes under them.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { openCatalogue } from '../support/phoneWithCards';
import { phonesForThisFile } from '../support/phones';

/**
 * These aliases are types and load nothing into the test process. The modules themselves are
 * loaded in the page, where catalog() hands them out.
 */
type Cache = typeof import('@app/lib/catalog/itemCache');
type Db = typeof import('@app/lib/catalog/db');
type Hooks = typeof import('@app/lib/catalog/hooks');
type Status = typeof import('@app/lib/catalog/status');

/**
 * "pi" fits both English cards and "pip" only the second. The Japanese Pikachu has a name that
 * "pi" would find too, so ids that leak from one category into the other would show.
 */
const CARDS = `
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
  INSERT INTO items (id, category_id, set_id, name, number, product_type) VALUES
    (1, 3, 1, 'Pikachu', '1', 1), (2, 3, 1, 'Piplup', '2', 1), (3, 85, NULL, 'Pikachu', '1', 1);`;

const phones = phonesForThisFile();
let page: Page;

// Each test finds a phone with two English cards and a Japanese one.
beforeEach(async () => {
  page = await phones.open();
  await openCatalogue(page, inject('address'), CARDS);
});

test('a search keeps its ids until the next have come, but none of another category', async () => {
  // This function runs in the page and can't see the variables of the test file. catalog,
  // followHook and settled are globals that the page provides.
  const seen = await page.evaluate(async () => {
    const { useSearch } = await catalog<Hooks>('hooks');
    // followHook draws the hook with a first input, show() draws it with another, and seen gathers
    // the results in order, including the short-lived ones that this test is about.
    const search = followHook(
      ([query, categoryId]: [string, 3 | 85]) => useSearch(query, { categoryId }),
      ['pi', 3],
    );
    const isDone = ({ loading }: { loading: boolean }) => !loading;
    await search.until(isDone);
    search.show(['pip', 3]);
    await search.until(isDone);
    search.show(['pip', 85]);
    await search.until(isDone);
    search.show(['   ', 85]);
    await search.until(isDone);
    return search.seen.map(({ ids, committedQuery, loading }) => [ids.join(), committedQuery, loading]);
  });
  // Drops draws that repeat the one before. String() makes arrays comparable: ['1,2', 'pi', true]
  // becomes "1,2,pi,true". The first entry stays, since it is compared with undefined.
  const changes = seen.filter((result, at) => String(result) !== String(seen[at - 1]));
  // From "pi" to "pip" the ids 1,2 stay, still marked as belonging to "pi", until 2 arrives. The
  // step to category 85 empties ids and query at once. A query of blanks finishes with no ids and
  // is reported with its blanks.
  expect(changes).toEqual([
    ['', '', true],
    ['1,2', 'pi', false],
    ['1,2', 'pi', true],
    ['2', 'pip', false],
    ['', '', true],
    ['', 'pip', false],
    ['', 'pip', true],
    ['', '   ', false],
  ]);
});

test('a changed card is renewed where it stands, and a hidden screen only asks once it is back', async () => {
  const found = await page.evaluate(async () => {
    const { useItem, useSets, useListRows } = await catalog<Hooks>('hooks');
    const { invalidateItems } = await catalog<Cache>('itemCache');
    const { bumpCatalogVersion } = await catalog<Status>('status');
    const writer = await (await catalog<Db>('db')).getWriterDb();
    // Writes first and announces afterwards, because whoever reads again on the announcement must
    // find the new name. The set gets the same name as the card, so one comparison covers both.
    const rename = async (name: string) => {
      await writer.run('UPDATE items SET name = ? WHERE id = 1', [name]);
      await writer.run('UPDATE sets SET name = ?', [name]);
      invalidateItems([1]);
      bumpCatalogVersion(3);
    };
    // Made once, outside the hook, so that each draw passes the same array and not a new one with
    // equal content.
    const ids = ['2', '1'];
    const open = async () => {
      // Reads one name in four ways: as an item, as a set, as a key of the list and as a row of
      // it. A change has arrived once the four agree.
      const screen = followHook(() => {
        const { item, loading } = useItem('1');
        const { sets, loading: setsLoading } = useSets(3);
        const { keys, keysReady, rows, requestRows } = useListRows(ids);
        return {
          names: [item?.name, sets[0]?.name, keys.get('1')?.name, rows.get('1')?.name],
          isWaiting: loading || setsLoading || !keysReady,
          requestRows,
        };
      }, null);
      // Rows come on request. Without this call the fourth name would stay undefined and the test
      // would wait for ever.
      (await screen.until(({ isWaiting }) => !isWaiting)).requestRows(ids);
      return screen;
    };
    const all = (name: string) => (result: { names: unknown[] }) =>
      result.names.every((each) => each === name);
    // The first screen is hidden later on. The second stays in front and tells when a change has
    // got through, which the hidden one can't.
    const [screen, inFront] = [await open(), await open()];
    // Gives the set the name that card 1 already has, so the four names agree before the counting
    // begins. No item changes, so there is nothing to invalidate.
    await writer.run("UPDATE sets SET name = 'Pikachu'");
    bumpCatalogVersion(3);
    await screen.until(all('Pikachu'));

    const before = screen.seen.length;
    await rename('Raichu');
    await screen.until(all('Raichu'));
    // Counts the draws since the rename that fell back to waiting. The old name has to stay until
    // the new one replaces it, so the test expects 0.
    const waits = screen.seen.slice(before).filter(({ isWaiting }) => isWaiting).length;

    screen.hide();
    // Lets the draws caused by hiding finish, so that they aren't counted as draws of a hidden
    // screen.
    await settled();
    const whenHidden = screen.seen.length;
    await rename('Pichu');
    await inFront.until(all('Pichu'));
    // The screen in front has the new name by now. This pause gives the hidden one the time in
    // which it would have drawn, had it listened.
    await settled();
    const drawnHidden = screen.seen.length - whenHidden;
    screen.show(null);
    await screen.until(all('Pichu'));
    return { waits, drawnHidden };
  });
  expect(found).toEqual({ waits: 0, drawnHidden: 0 });
});

test('a failed question can be asked again, and leaves the answer that was there', async () => {
  const seen = await page.evaluate(async () => {
    const { useReloadableQuery } = await collection();
    // The hook calls whatever this variable holds at that moment, so the test can change the
    // outcome between two reads. It has to be set before the read is started.
    let answer: (version: number) => Promise<string> = () => Promise.reject(new Error('disk'));
    const query = followHook(
      (version: number) =>
        useReloadableQuery(() => answer(version), 'nothing', ['key'], { reloadInputs: [version] }),
      1 as number,
    );
    const { reload } = await query.until(({ error }) => error);
    answer = async () => 'found';
    reload();
    await query.until(({ data }) => data === 'found');

    // A failed read leaves the earlier answer.
    const failed = new Promise<void>((resolve) => {
      // Resolves when the read begins, before it throws. Waiting for that proves that a second
      // read took place; otherwise an unchanged result could just mean that nobody asked.
      answer = async () => {
        resolve();
        throw new Error('disk');
      };
    });
    // The 2 goes into reloadInputs while the key stays the same, which asks again for the same
    // thing.
    query.show(2);
    await failed;
    await settled();
    return query.seen.map(({ data, loading, error }) => [data, loading, error]);
  });
  const changes = seen.filter((result, at) => String(result) !== String(seen[at - 1]));
  // The first failure shows as an error, and reload() takes the error back while it loads. The
  // list ends with "found": the later failure changes neither the data nor the two flags.
  expect(changes).toEqual([
    ['nothing', true, false],
    ['nothing', false, true],
    ['nothing', true, false],
    ['found', false, false],
  ]);
});

test('changes that come faster than answers wait for one and then ask once, but another key asks at once', async () => {
  const found = await page.evaluate(async () => {
    const { useReloadableQuery } = await collection();
    const asked: string[] = [];
    const answers = new Map<string, () => void>();
    const query = followHook(
      ([key, version]: [string, number]) => {
        const question = key + version;
        // Notes the question when it is really asked and leaves it open until the test answers it
        // by name, so the test decides the order in which answers come.
        const load = () => {
          asked.push(question);
          return new Promise<string>((resolve) => answers.set(question, () => resolve(question)));
        };
        return useReloadableQuery(load, 'nothing', [key], { reloadInputs: [key, version] });
      },
      ['a', 1],
    );
    // Goes on only when the answer is on the screen and things have settled, so that a question
    // held back until then has been asked.
    const answer = async (question: string) => {
      answers.get(question)!();
      await query.until(({ data }) => data === question);
      await settled();
    };
    // Both changes come while a1 is still open, so neither asks yet. Once a1 is answered one
    // question follows, for the latest state, a3, and a2 is skipped.
    query.show(['a', 2]);
    query.show(['a', 3]);
    await answer('a1');
    query.show(['b', 1]);
    // This answer belongs to the key that was left and comes before b1's. It must not appear,
    // although its question was asked in good order.
    answers.get('a3')!();
    await answer('b1');
    const shown = query.seen.map(({ data }) => data);
    return { asked, shown: shown.filter((data, at) => data !== shown[at - 1]) };
  });
  // "nothing" between a1 and b1 shows that the data of one key isn't kept under another, in
  // contrast to a mere change of version.
  expect(found).toEqual({ asked: ['a1', 'a3', 'b1'], shown: ['nothing', 'a1', 'nothing', 'b1'] });
});

test('a screen that comes back reads again what is too old by then, and keeps showing it meanwhile', async () => {
  const visits = await page.evaluate(async () => {
    const { useReloadableQuery } = await collection();
    const open = async (
      load: () => Promise<string>,
      options?: Parameters<typeof useReloadableQuery<string>>[3],
    ) => {
      const query = followHook(() => useReloadableQuery(load, 'nothing', ['key'], options), null);
      await query.until(({ loading }) => !loading);
      await settled();
      return query;
    };
    // Opens a query, hides it and shows it again. Returns how often it read in total, the first
    // opening included, and whether the placeholder appeared after the return.
    const visitTwice = async (options: Parameters<typeof open>[1]) => {
      let reads = 0;
      const query = await open(async () => `read ${++reads}`, options);
      query.hide();
      await settled();
      const before = query.seen.length;
      query.show(null);
      // Once another screen has its answer, this one would have read again too.
      await open(async () => 'found');
      return { reads, isEmptied: query.seen.slice(before).some(({ data }) => data === 'nothing') };
    };
    // Taken once, so that both seeds are dated from the same moment.
    const now = Date.now();
    return [
      await visitTwice({}),
      await visitTwice({ maxAge: 60_000 }),
      await visitTwice({ maxAge: 0 }),
      await visitTwice({ maxAge: 60_000, seed: { value: 'kept', at: now } }),
      await visitTwice({ maxAge: 60_000, seed: { value: 'kept', at: now - 60_000 } }),
    ];
  });
  // With no maxAge, or a minute of it, the return reads nothing new. With 0 the answer is too old
  // at once, which makes 2. A seed from now saves even the first read. A seed that is a full
  // minute old costs one read on opening, whose answer is then fresh enough for the return.
  expect(visits).toEqual([1, 1, 2, 0, 1].map((reads) => ({ reads, isEmptied: false })));
});

test('the tabs stay open during a new install, until the whole catalogue is lost', async () => {
  const seen = await page.evaluate(async () => {
    const { forgetCatalogImports, useCatalogReady } =
      await catalog<typeof import('@app/lib/catalog/catalogReset')>('catalogReset');
    const { markBootstrapped } = await catalog<Status>('status');
    const gate = followHook(useCatalogReady, undefined);
    // Runs one step, lets the hook draw and returns its latest value. The steps build on each
    // other, since they share one gate.
    const after = async (step: () => void) => {
      step();
      await settled();
      return gate.seen.at(-1);
    };
    const install = (...categories: (3 | 85 | 1001)[]) =>
      after(() => categories.forEach((category) => markBootstrapped(category, 6)));
    // Two of three categories don't open the gate; the third does. Marking 85 with 5 instead of 6
    // leaves it open. Forgetting the imports closes it, and it opens again after the three are
    // marked anew.
    return [
      await install(3, 85),
      await install(1001),
      await after(() => markBootstrapped(85, 5)),
      await after(forgetCatalogImports),
      await install(3, 85, 1001),
    ];
  });
  expect(seen).toEqual([false, true, true, false, true]);
});
