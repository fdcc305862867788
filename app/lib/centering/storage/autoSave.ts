/**
 * Writes a reopened result after every change, one write at a time. Only the newest state of a result waits; one that
 * failed is kept until somebody tries again.
 */
import { recordErrorOnce } from '@app/utils/logs';
import type { CenteringEntry, FaceImages, NewImages } from './index';
import { FACES } from '../slotRule';

type SaveStatus = 'idle' | 'writing' | 'failed';

interface Options {
  write(entry: CenteringEntry, images: NewImages): Promise<void>;
  /** The first write waits for it, however it ends. */
  beforeFirstWrite: () => Promise<unknown>;
  onWritten(entry: CenteringEntry): void;
  onFailed(error: unknown): void;
  /** The result was deleted while it was being written. */
  discard(id: string): void;
}

export type AutoSaveQueue = ReturnType<typeof createAutoSaveQueue>;

export function createAutoSaveQueue({ write, beforeFirstWrite, onWritten, onFailed, discard }: Options) {
  const pending = new Map<string, CenteringEntry>();
  const failed = new Map<string, CenteringEntry>();
  /** Never emptied, since ids are never used again. */
  const cancelled = new Set<string>();
  /** Pictures that no write has stored yet, by the file that they are for. */
  const staged = new Map<string, FaceImages>();
  let current: CenteringEntry | undefined;
  let gate: Promise<unknown> | undefined;
  let draining: Promise<void> | undefined;
  const settled = new Map<string, (() => void)[]>();

  const isBusy = (id: string) => current?.id === id || pending.has(id);

  function tellSettled() {
    for (const [id, waiting] of settled) {
      if (isBusy(id)) continue;
      settled.delete(id);
      for (const tell of waiting) tell();
    }
  }

  function imagesFor(entry: CenteringEntry): NewImages {
    const images: NewImages = {};
    for (const face of FACES) {
      const picture = staged.get(entry[face]?.imagePath ?? '');
      if (picture) images[face] = picture;
    }
    return images;
  }

  /** Drops pictures that nothing names which is still to be written. */
  function pruneStaged() {
    const waiting = [...pending.values(), ...failed.values(), ...(current ? [current] : [])];
    const named = new Set(waiting.flatMap((entry) => FACES.map((face) => entry[face]?.imagePath)));
    for (const path of staged.keys()) if (!named.has(path)) staged.delete(path);
  }

  async function drain() {
    gate ??= beforeFirstWrite().catch(() => {});
    await gate;
    try {
      await writePending();
    } finally {
      // Synchronous with the last check of the queue: an entry that came in between would never be written.
      draining = undefined;
    }
  }

  async function writePending() {
    for (let [next] = pending; next; [next] = pending) {
      const [id, entry] = next;
      pending.delete(id);
      current = entry;
      try {
        await write(entry, imagesFor(entry));
        for (const face of FACES) staged.delete(entry[face]?.imagePath ?? '');
        failed.delete(id);
        if (cancelled.has(id)) discard(id);
        else onWritten(entry);
      } catch (error) {
        if (!cancelled.has(id)) {
          failed.set(id, entry);
          onFailed(error);
        }
      }
      current = undefined;
      tellSettled();
    }
  }

  const start = () => (draining ??= drain());

  function cancelPending(id: string) {
    cancelled.add(id);
    pending.delete(id);
    failed.delete(id);
    pruneStaged();
    tellSettled();
  }

  return {
    /** The pictures go with the next write that names their file. */
    stage: (imagePath: string, images: FaceImages) => void staged.set(imagePath, images),
    enqueue(entry: CenteringEntry) {
      if (cancelled.has(entry.id)) return;
      pending.set(entry.id, entry);
      void start().catch(recordErrorOnce);
    },
    cancelPending,
    cancelAll() {
      for (const id of [...pending.keys(), ...failed.keys(), ...(current ? [current.id] : [])])
        cancelPending(id);
    },
    pruneStaged,
    get status(): SaveStatus {
      if (draining) return 'writing';
      return failed.size > 0 ? 'failed' : 'idle';
    },
    /** Retries failed writes, and returns whether everything is stored now. */
    async retry(): Promise<boolean> {
      for (const [id, entry] of failed) if (!isBusy(id)) pending.set(id, entry);
      if (pending.size > 0 || draining) await start();
      return failed.size === 0;
    },
    hasWork: isBusy,
    /** Done once nothing of the result is being written or waits for it. */
    whenSettled: (id: string) =>
      new Promise<void>((resolve) => {
        settled.set(id, [...(settled.get(id) ?? []), resolve]);
        tellSettled();
      }),
  };
}
