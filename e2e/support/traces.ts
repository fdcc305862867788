/*
 * Does the whole search inside the page, where its storage can be read, and returns a line such as
 * "$21 in localStorage" for each text that a stored content contains. The storages are read one
 * after another, and all hand their contents as text to the same check. An empty result means that
 * no text was found.
 */
import type { Page } from 'playwright-core';

/** Searches all storage of the page (local storage, databases, caches and files) for the texts. */
export const tracesOf = (page: Page, texts: string[]): Promise<string[]> =>
  page.evaluate(async (texts) => {
    const found: string[] = [];
    const look = (place: string, content: string) => {
      for (const text of texts) if (content.includes(text)) found.push(`${text} in ${place}`);
    };
    look('localStorage', JSON.stringify({ ...localStorage }));
    const answer = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    for (const { name } of await indexedDB.databases()) {
      const database = await answer(indexedDB.open(name!));
      for (const store of database.objectStoreNames) {
        // Both reads share one transaction. It is still active when the second is requested, as
        // that happens right after the first has succeeded.
        const records = database.transaction(store).objectStore(store);
        look(`${name}/${store}`, JSON.stringify(await answer(records.getAll())));
        look(`${name}/${store}`, JSON.stringify(await answer(records.getAllKeys())));
      }
      // An open connection could block the app from upgrading or deleting the database later.
      database.close();
    }
    for (const name of await caches.keys())
      for (const { url } of await (await caches.open(name)).keys()) look(name, url);
    const lookThrough = async (folder: FileSystemDirectoryHandle, path: string): Promise<void> => {
      for await (const entry of folder.values()) {
        const place = `${path}/${entry.name}`;
        look(path, entry.name);
        if (entry instanceof FileSystemDirectoryHandle) await lookThrough(entry, place);
        else look(place, await (await (entry as FileSystemFileHandle).getFile()).text());
      }
    };
    await lookThrough(await navigator.storage.getDirectory(), '');
    return found;
  }, texts);
