// Takes a page's storage away as iPhones do when they end the browser's storage process in the background: its database
// is closed and never opens again, and open files throw. The next page finds all that was stored.
import type { Page } from 'playwright-core';

declare global {
  var openDatabases: Set<IDBDatabase>;
}

/** To be called before the page loads. */
export const makeStorageLosable = (page: Page) =>
  page.addInitScript(() => {
    globalThis.openDatabases = new Set();
    const open = IDBFactory.prototype.open;
    IDBFactory.prototype.open = function (...details) {
      const request = open.apply(this, details);
      request.addEventListener('success', () => openDatabases.add(request.result));
      return request;
    };
  });

export async function loseDatabases(page: Page): Promise<void> {
  await page.evaluate(() => {
    IDBFactory.prototype.open = () => {
      throw new DOMException('Connection to Indexed Database server lost', 'UnknownError');
    };
    for (const database of openDatabases) {
      database.close();
      database.dispatchEvent(new Event('close'));
    }
  });
}

export async function loseFiles(page: Page): Promise<void> {
  const lose = () => {
    const files = (globalThis as { FileSystemSyncAccessHandle?: { prototype: object } })
      .FileSystemSyncAccessHandle;
    const fail = () => {
      throw new DOMException('The object is in an invalid state.', 'InvalidStateError');
    };
    const methods = ['read', 'write', 'getSize', 'truncate', 'flush'].map((name) => [name, fail]);
    if (files) Object.assign(files.prototype, Object.fromEntries(methods));
  };
  await Promise.all(page.workers().map((worker) => worker.evaluate(lose)));
}
