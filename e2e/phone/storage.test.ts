/*
 * Checks against a real browser that the app's key-value pairs and files survive reloads, closed
 * pages, crashes, full disks and storage that is lost or refused. Pages of one context share their
 * storage, so most tests write in one page and read in another, which has nothing in memory and
 * must load from the disk. Tests that kill the browser use a profile folder instead and launch a
 * second browser on it. Each test closes its own context, since nothing here does it afterwards.
 * The last test follows the app's state through the page's events.
 */
import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, inject, test } from 'vitest';
import { crashBrowser, launch, launchWithProfile, PHONE } from '../support/browser';
import { loseDatabases, makeStorageLosable } from '../support/lostStorage';
import { writeByWorkersOnly } from '../support/olderSafari';

type KeyValue = typeof import('@platform/keyValue');
type Files = typeof import('@platform/files');

/**
 * Characters in a text long enough to be loaded apart from the small values, by `loadLargeTexts`.
 */
const LARGE = 600_000;

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser.close());

async function openPage(context: BrowserContext): Promise<Page> {
  const page = await context.newPage();
  await page.goto(`${inject('address')}/e2e/page/`);
  return page;
}

describe('key-value pairs', () => {
  // Leaves the pairs that `kept` describes. The size is passed in because the function runs inside
  // the page, where the constants of this file do not exist.
  const write = (page: Page, large: number) =>
    page.evaluate(async (large) => {
      const { keyValueStore, loadKeyValues } = await platform<KeyValue>('keyValue');
      await loadKeyValues();
      const store = keyValueStore();
      store.set('removed', 'soon gone');
      store.set('grows', 'short');
      store.set('shrinks', 'x'.repeat(large));
      // Gives the first values time to be stored, so that the changes below replace and remove
      // stored values and not ones still waiting.
      await new Promise((resolve) => setTimeout(resolve, 100));
      store.remove('removed');
      // One key grows from short to large and the other shrinks, so both pass between the two ways
      // of loading. A leftover of the old value would show in the lengths, which must be 600,000
      // and 5.
      store.set('grows', 'x'.repeat(large));
      store.set('shrinks', 'short');
      // 60,000 random numbers make more than a million characters, and hardly compress, unlike a
      // repeated letter.
      store.set('hashes', Array.from({ length: large / 10 }, Math.random).join());
      store.set('list.name', 'Grandma’s binder 🎴');
      // Zero and false are values like any others, and must not come back as absent.
      store.set('list.cards', 0);
      store.set('list.hidden', false);
      // The same key in another store, which must not touch "list.name" in the default one.
      keyValueStore('widgets').set('list.name', 'another');
    }, large);

  const read = (page: Page) =>
    page.evaluate(async () => {
      const { keyValueStore, loadKeyValues, loadLargeTexts } = await platform<KeyValue>('keyValue');
      await loadKeyValues();
      const store = keyValueStore();
      // Read before the large texts are loaded: small values have to be there as soon as
      // `loadKeyValues` is done.
      const early = [
        store.getText('list.name'),
        store.getNumber('list.cards'),
        store.getBoolean('list.hidden'),
      ];
      await loadLargeTexts();
      return {
        early,
        keys: store.keys().sort(),
        list: store.keys('list.').length,
        removed: store.getText('removed'),
        lengths: [store.getText('grows')?.length, store.getText('shrinks')?.length],
        widgets: keyValueStore('widgets').getText('list.name'),
      };
    });

  const kept = {
    early: ['Grandma’s binder 🎴', 0, false],
    keys: ['grows', 'hashes', 'list.cards', 'list.hidden', 'list.name', 'shrinks'],
    list: 3,
    removed: null,
    lengths: [LARGE, 5],
    widgets: 'another',
  };

  test('outlive a reload, and a page closed right after a write', async () => {
    const context = await browser.newContext(PHONE);
    const closed = await openPage(context);
    await write(closed, LARGE);
    // `set` gives nothing to wait for, so the page closes with its last changes possibly still
    // under way. They must reach the disk all the same.
    await closed.close();
    const page = await openPage(context);
    expect(await read(page)).toEqual(kept);

    // The wait is set up before the page reloads itself, so the load event cannot slip by.
    const reloaded = page.waitForEvent('load');
    await page.evaluate(async () => {
      const { keyValueStore } = await platform<KeyValue>('keyValue');
      // The last moment at which a page can still write. The next page must find this value as
      // well.
      addEventListener('pagehide', () => keyValueStore().set('left', 'while leaving'));
      keyValueStore().set('reloaded', true);
      location.reload();
    });
    await reloaded;
    const left = await page.evaluate(async () => {
      const { keyValueStore, loadKeyValues } = await platform<KeyValue>('keyValue');
      await loadKeyValues();
      return [keyValueStore().getBoolean('reloaded'), keyValueStore().getText('left')];
    });
    expect(left).toEqual([true, 'while leaving']);
    await context.close();
  });

  test('that are large come later, and never look absent until then', async () => {
    const context = await browser.newContext(PHONE);
    await write(await openPage(context), LARGE);
    const page = await openPage(context);
    const seen = await page.evaluate(async () => {
      const { keyValueStore, loadKeyValues, loadLargeTexts, NotLoadedError } =
        await platform<KeyValue>('keyValue');
      const store = keyValueStore();
      // True only for a NotLoadedError. A step that succeeds, or fails in some other way, gives
      // false and so fails the test.
      const refuses = (step: () => unknown) => {
        try {
          step();
          return false;
        } catch (error) {
          return error instanceof NotLoadedError;
        }
      };
      // Before anything is loaded the store can't know whether a key exists, so it refuses to
      // answer or to write instead of calling the key absent.
      const beforeAll = [refuses(() => store.has('grows')), refuses(() => store.set('grows', 'new'))];
      await loadKeyValues();
      // With the small values loaded, the key of a large text is known but its text is not: `has`
      // answers true and `getText` still refuses.
      const between = [store.has('grows'), refuses(() => store.getText('grows'))];
      const told: string[] = [];
      // "hashes" gets its text in the loading that follows, so its watcher is told. "list.name"
      // was complete before, and loading must not report it as changed.
      for (const key of ['hashes', 'list.name']) store.watch(key, () => told.push(key));

      // The timer is started before the loading, so its write may fall into the midst of it. The
      // text read from the disk must not replace the newer one.
      const writing = new Promise<void>((resolve) =>
        setTimeout(() => {
          store.set('grows', 'written meanwhile');
          resolve();
        }),
      );
      await Promise.all([loadLargeTexts(), writing]);
      return { beforeAll, between, told, text: store.getText('grows') };
    });
    expect(seen).toEqual({
      beforeAll: [true, true],
      between: [true, true],
      told: ['hashes'],
      text: 'written meanwhile',
    });
    await context.close();
  });

  test('that the disk has no room for are told, and stored once there is room', async () => {
    const context = await browser.newContext(PHONE);
    const page = await openPage(context);
    const devtools = await context.newCDPSession(page);
    // Without a size the override is lifted and the browser's usual limit applies again.
    const limit = (quotaSize?: number) =>
      devtools.send('Storage.overrideQuotaForOrigin', { origin: inject('address'), quotaSize });

    // Loaded while there is still room, so that the write below is what fails, not the start.
    await page.evaluate(async () => {
      const { loadKeyValues } = await platform<KeyValue>('keyValue');
      await loadKeyValues();
    });
    await limit(10_000);
    const failure = await page.evaluate(async (large) => {
      const { keyValueStore, watchFailures } = await platform<KeyValue>('keyValue');
      // The watcher is in place before the write that fails, so the failure cannot go unheard.
      const told = new Promise<unknown>((resolve) => watchFailures(resolve));
      keyValueStore().set('hashes', Array.from({ length: large / 10 }, Math.random).join());
      const error = await told;
      return error instanceof Error && error.name;
    }, LARGE);
    expect(failure).toBe('StorageFullError');

    await limit();
    // The value is not set a second time. It has to be stored from what the page still holds, now
    // that there is room and the app goes to the background.
    await page.evaluate(() => device.change({ appState: 'background' }));
    await page.close();
    const next = await openPage(context);
    const stored = await next.evaluate(async () => {
      const { keyValueStore, loadKeyValues } = await platform<KeyValue>('keyValue');
      await loadKeyValues();
      return keyValueStore().has('hashes');
    });
    expect(stored).toBe(true);
    await context.close();
  });

  test('outlive a killed browser, and one lost to the disk leaves the others', async () => {
    const profile = await mkdtemp(join(tmpdir(), 'varnelle-profile-'));
    const killed = await launchWithProfile(profile);
    const page = await openPage(killed);
    await write(page, LARGE);
    // Reads wait for the writes before them, so that now everything has reached the disk.
    await read(await openPage(killed));
    await crashBrowser(killed);

    const context = await launchWithProfile(profile);
    const next = await openPage(context);
    expect(await read(next)).toEqual(kept);
    await next.evaluate(async () => {
      const { keyValueStore } = await platform<KeyValue>('keyValue');
      // About 180,000 characters: long enough for Chromium to keep the value in a file of its own,
      // apart from the database.
      keyValueStore().set('image', Array.from({ length: 10_000 }, Math.random).join());
    });
    await read(await openPage(context));
    // The browser has to be gone before files are taken out of its profile.
    await context.close();

    const files = await readdir(profile, { recursive: true, withFileTypes: true });
    // The folder in which Chromium keeps the long values of IndexedDB. Removing its files leaves
    // the database itself whole, with entries whose values are missing.
    const longValues = files.filter((file) => file.isFile() && file.parentPath.includes('.indexeddb.blob'));
    for (const file of longValues) await rm(join(file.parentPath, file.name));
    const last = await launchWithProfile(profile);
    const found = await (
      await openPage(last)
    ).evaluate(async () => {
      const { keyValueStore, loadKeyValues, watchFailures } = await platform<KeyValue>('keyValue');
      const told: unknown[] = [];
      // Watching starts before the loading, because the loss is found while loading. The large
      // texts are not asked for here, so `told` holds just what `loadKeyValues` met.
      watchFailures((error) => told.push(String(error)));
      await loadKeyValues();
      return { told, image: keyValueStore().has('image'), name: keyValueStore().getText('list.name') };
    });
    expect(found).toEqual({
      told: ['Error: The stored value of default/image is lost'],
      image: false,
      name: 'Grandma’s binder 🎴',
    });
    await last.close();
    await rm(profile, { recursive: true });
  });

  test('are stored anew when the browser takes its storage away from the running app', async () => {
    const context = await browser.newContext(PHONE);
    const page = await openPage(context);
    const set = (key: string) =>
      page.evaluate(async (key) => {
        const { keyValueStore, loadKeyValues } = await platform<KeyValue>('keyValue');
        await loadKeyValues();
        keyValueStore().set(key, true);
      }, key);
    await set('before');
    const devtools = await context.newCDPSession(page);
    // Takes the database away under the running page, which keeps its values in memory.
    await devtools.send('Storage.clearDataForOrigin', {
      origin: inject('address'),
      storageTypes: 'indexeddb',
    });
    // Only "after" is set now, yet "before" must come back too: the page has to store all it
    // holds, not just the newest change.
    await set('after');

    await expect
      .poll(async () => {
        // A new page for each try, since a page that has loaded its values would not show what
        // reaches the disk later.
        const next = await openPage(context);
        const keys = await next.evaluate(async () => {
          const { keyValueStore, loadKeyValues } = await platform<KeyValue>('keyValue');
          await loadKeyValues();
          return keyValueStore().keys().sort();
        });
        await next.close();
        return keys;
      })
      .toEqual(['after', 'before']);
    await context.close();
  });

  test('are left to the next page when this one gets no storage any more', async () => {
    const context = await browser.newContext(PHONE);
    const page = await context.newPage();
    // Comes before the page is opened, so that the app's code meets the prepared storage from its
    // start.
    await makeStorageLosable(page);
    await page.goto(`${inject('address')}/e2e/page/`);
    const change = (name: string, removed = '') =>
      page.evaluate(
        async ([name, removed]) => {
          const { keyValueStore, loadKeyValues } = await platform<KeyValue>('keyValue');
          await loadKeyValues();
          keyValueStore().set(name!, true);
          keyValueStore().remove(removed!);
          return keyValueStore().keys().sort();
        },
        [name, removed],
      );
    const expectLeft = (count: number) =>
      expect.poll(() => page.evaluate(() => sessionStorage.length)).toBe(count);
    await change('before');
    await loseDatabases(page);
    // The removal of "before" has to be passed on like the new value. The database still holds
    // that key, and the next page would bring it back otherwise.
    expect(await change('after', 'before')).toEqual(['after']);
    // With no database to write to, the changes wait in the session storage, which outlives a
    // reload of the same tab.
    await expectLeft(1);
    await page.reload();
    expect(await change('since')).toEqual(['after', 'since']);
    // Once the new page has put the changes into the database, it must clear them away, or a later
    // reload would apply them again over newer values.
    await expectLeft(0);
    await page.reload();
    // Nothing waited in the session storage any more, so "after" and "since" now come from the
    // database.
    expect(await change('last')).toEqual(['after', 'last', 'since']);
    await context.close();
  });

  test('that the browser refuses or holds back fail the start, which never waits for ever', async () => {
    const context = await browser.newContext(PHONE);
    // Turns either outcome into a word, so that a failed start can be compared by its error's
    // name.
    const start = (page: Page) =>
      page.evaluate(async () => {
        const { loadKeyValues } = await platform<KeyValue>('keyValue');
        return loadKeyValues().then(
          () => 'started',
          (error: Error) => error.name,
        );
      });

    const refused = await openPage(context);
    await refused.evaluate(() => {
      // Replaces `open` in this page alone; `deleteDatabase` still works there and is used below.
      IDBFactory.prototype.open = () => {
        throw new DOMException('Access is denied for this document', 'SecurityError');
      };
    });
    expect(await start(refused)).toBe('StorageRefusedError');

    const holder = await openPage(context);
    expect(await start(holder)).toBe('started');
    await refused.evaluate(() => {
      // The holder's page has the database open, so the deletion must wait for it, and an `open`
      // that comes later waits behind the deletion.
      indexedDB.deleteDatabase('keyValues');
    });
    const waiting = await openPage(context);
    // The page's timers now move only when told to. This comes before the start, so that its time
    // limit is set on this clock.
    await waiting.clock.install();
    const outcome = start(waiting);
    // Each try moves the page's clock on by five seconds. The race gives null while the start is
    // still waiting, and its outcome as soon as there is one.
    await expect
      .poll(() => waiting.clock.runFor(5000).then(() => Promise.race([outcome, null])))
      .toBe('StorageBusyError');
    await context.close();
  });
});

/** Who may write files depends on the browser. */
const WRITERS: [string, (page: Page) => Promise<void>][] = [
  ['pages', async () => {}],
  ['only workers', writeByWorkersOnly],
];

test.each(WRITERS)('files that %s can write are found, whole or by their beginning', async (_, prepare) => {
  const context = await browser.newContext({ ...PHONE, serviceWorkers: 'block' });
  const page = await context.newPage();
  // Must come before the page is opened, so that the app finds the browser's ability already
  // changed.
  await prepare(page);
  await page.goto(`${inject('address')}/e2e/page/`);
  const seen = await page.evaluate(async () => {
    const files = await platform<Files>('files');
    // Neither folder exists yet, so writing a file has to make the folders on its path.
    await files.writeFile('documents/centering/front.jpg', new Uint8Array([255, 216, 255, 224]));
    await files.writeFile('documents/notes.txt', 'Évoli');
    await files.writeFile('documents/notes.txt', 'Pokédex');
    // Both writings break off after one byte, one over an existing file and one for a new name.
    // The old text must stand, the new file must not appear, and the error thrown must reach the
    // caller.
    const halves = ['documents/notes.txt', 'documents/new.txt'].map((path) =>
      files.writeInPieces(path, async (write) => {
        await write(new Uint8Array([72]));
        throw new Error('no more');
      }),
    );
    const failures = (await Promise.allSettled(halves)).map(
      (half) => 'reason' in half && half.reason.message,
    );
    // Limits and sizes count bytes: "Pokédex" has 7 letters but 8 bytes, as the é takes two in
    // UTF-8. Asking for 16 bytes of a 4-byte file gives the 4 there are.
    const before = {
      failures,
      start: [...(await files.readBytes('documents/centering/front.jpg', 2))],
      beyond: (await files.readBytes('documents/centering/front.jpg', 16)).length,
      text: await files.readText('documents/notes.txt'),
      word: await files.readText('documents/notes.txt', 3),
      size: await files.fileSize('documents/notes.txt'),
      folder: (await files.listFolder(files.DOCUMENT_FOLDER)).sort(),
    };
    // Deletes the folder with the file in it. The file is then deleted once more, which must pass
    // without an error.
    await files.deleteFile('documents/centering');
    await files.deleteFile('documents/centering/front.jpg');
    // For something absent the size is null and the folder is empty, but reading fails.
    const after = {
      size: await files.fileSize('documents/centering/front.jpg'),
      folder: await files.listFolder('documents/centering'),
      text: await files.readText('documents/centering/front.jpg').catch((error: Error) => error.name),
    };
    return { before, after };
  });
  expect(seen).toEqual({
    before: {
      failures: ['no more', 'no more'],
      start: [255, 216],
      beyond: 4,
      text: 'Pokédex',
      word: 'Pok',
      size: 8,
      folder: ['centering', 'notes.txt'],
    },
    after: { size: null, folder: [], text: 'NotFoundError' },
  });
  await context.close();
});

test('a file that finds no room is told, and the old one stands', async () => {
  const context = await browser.newContext(PHONE);
  const page = await openPage(context);
  const devtools = await context.newCDPSession(page);
  await page.evaluate(async () => (await platform<Files>('files')).writeFile('documents/list.csv', 'old'));
  // Room for 50,000 bytes, against the 3,000,000 that each writing below needs.
  await devtools.send('Storage.overrideQuotaForOrigin', { origin: inject('address'), quotaSize: 50_000 });
  const seen = await page.evaluate(async () => {
    const { download, listFolder, readText, writeFile } = await platform<Files>('files');
    const nameOf = (error: Error) => error.name;
    const large = new Uint8Array(3_000_000);
    // Three ways to run out of room: over an old file, into a new one, and by a download, which
    // takes its bytes from memory and so needs no network. The folder must then list the old file
    // alone, with no half-written ones.
    const errors = [
      await writeFile('documents/list.csv', large).catch(nameOf),
      await writeFile('documents/new.csv', large).catch(nameOf),
      await download(URL.createObjectURL(new Blob([large])), 'documents/catalog').catch(nameOf),
    ];
    return { errors, files: await listFolder('documents'), text: await readText('documents/list.csv') };
  });
  expect(seen).toEqual({
    errors: ['StorageFullError', 'StorageFullError', 'StorageFullError'],
    files: ['list.csv'],
    text: 'old',
  });
  await context.close();
});

test('what a browser killed while writing left behind goes with the next writing', async () => {
  const profile = await mkdtemp(join(tmpdir(), 'varnelle-profile-'));
  const killed = await launchWithProfile(profile);
  await (
    await openPage(killed)
  ).evaluate(async () => {
    const file = await (await navigator.storage.getDirectory()).getFileHandle('list.csv', { create: true });
    // The stream is not closed, so the text stays in the browser's temporary file and does not
    // become the content of "list.csv".
    await (await file.createWritable()).write('half of it');
  });
  await crashBrowser(killed);

  const context = await launchWithProfile(profile);
  const names = await (
    await openPage(context)
  ).evaluate(async () => {
    const { listFolder, writeFile } = await platform<Files>('files');
    const before = await listFolder('');
    await writeFile('list.csv', 'all of it');
    const after: string[] = [];
    // Asks the browser's own folder and not `listFolder`, so that a leftover which `listFolder`
    // passes over would show here.
    for await (const name of (await navigator.storage.getDirectory()).keys()) after.push(name);
    return { before, after };
  });
  expect(names).toEqual({ before: ['list.csv'], after: ['list.csv'] });
  await context.close();
  await rm(profile, { recursive: true });
});

test('the app is in the background while its page is hidden, left or frozen', async () => {
  const context = await browser.newContext(PHONE);
  const page = await openPage(context);
  const told = await page.evaluate(async () => {
    const { appState } = await platform<typeof import('@platform/appState')>('appState');
    const told = [appState.current];
    appState.watch(() => told.push(appState.current));
    // A browser without a window hides no page, so it is made to look so.
    const hide = (hidden: boolean) => {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    };
    hide(true);
    document.dispatchEvent(new Event('freeze'));
    // The page is still hidden, so waking from the freeze must not make the app active. Neither
    // event changes the state, and so the watcher stays silent.
    document.dispatchEvent(new Event('resume'));
    // Noted by hand, which accounts for the second "background" in a row.
    told.push(appState.current);
    hide(false);
    dispatchEvent(new Event('pagehide'));
    dispatchEvent(new Event('pageshow'));
    device.change({ appState: 'inactive' });
    // Once the device itself has named a state, that one holds: hiding the page adds nothing after
    // "inactive".
    hide(true);
    return told;
  });
  expect(told).toEqual(['active', 'background', 'background', 'active', 'background', 'active', 'inactive']);
  await context.close();
});
