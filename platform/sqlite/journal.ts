/**
 * A write-ahead journal in local storage: the commits of a resident database that may be missing in its durable copy,
 * by number. It survives a crashed page, but not a browser that is killed within the next seconds, since browsers write
 * local storage with a delay.
 */
import { StorageRefusedError } from '@platform/storage';

/** The changes of one commit, or the sign that here the whole database was to be saved. */
export type Entry = Uint8Array | 'image';

const IMAGE = '';

export class Journal {
  readonly #prefix: string;
  readonly #storage: Storage;
  #first = 1;

  constructor(name: string) {
    this.#prefix = `${name}.`;
    try {
      this.#storage = localStorage;
    } catch (error) {
      throw new StorageRefusedError(String(error));
    }
  }

  /** The entries after that number, up to the first gap. What lies beyond belongs to no one and is removed. */
  read(after: number): Entry[] {
    const entries: Entry[] = [];
    for (let kept; (kept = this.#storage.getItem(this.#prefix + (after + 1 + entries.length))) !== null;)
      entries.push(kept === IMAGE ? 'image' : toBytes(kept));
    for (const key of Object.keys(this.#storage)) {
      const number = Number(key.slice(this.#prefix.length));
      if (key.startsWith(this.#prefix) && !(number > after && number <= after + entries.length))
        this.#storage.removeItem(key);
    }
    this.#first = after + 1;
    return entries;
  }

  write(number: number, entry: Entry): void {
    try {
      this.#storage.setItem(this.#prefix + number, entry === 'image' ? IMAGE : toText(entry));
    } catch {
      // The commit is too large for local storage, so only the durable copy will have it. The gap keeps later entries
      // from being replayed without it.
    }
  }

  forget(upTo: number): void {
    for (; this.#first <= upTo; this.#first++) this.#storage.removeItem(this.#prefix + this.#first);
  }
}

function toText(bytes: Uint8Array): string {
  let text = '';
  // In pieces, since a call takes only so many arguments; spreading them would take longer than the commit.
  for (let at = 0; at < bytes.length; at += 8192)
    text += Reflect.apply(String.fromCharCode, null, bytes.subarray(at, at + 8192));
  return text;
}

const toBytes = (text: string) => Uint8Array.from(text, (letter) => letter.charCodeAt(0));
