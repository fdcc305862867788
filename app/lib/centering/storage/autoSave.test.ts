/*
 * Drives the auto-save queue with writes that stay open until a test ends them, so changes can
 * arrive in the middle of one. Callbacks log to one list of texts, which shows both what was
 * reported and in which order. The sweep before the first write fails in every test, so each also
 * proves that writing goes on regardless.
 */
import { expect, test, vi } from 'vitest';
import { createAutoSaveQueue } from './autoSave';
import type { CenteringEntry } from './index';

vi.mock('@app/utils/logs', () => ({ recordErrorOnce: () => {} }));

const row = (id: string, createdAt: number) =>
  ({ id, createdAt, front: { imagePath: `${id}.jpg` }, back: null }) as unknown as CenteringEntry;

function setUp() {
  const writes: { entry: CenteringEntry; images: object; end: (error?: Error) => void }[] = [];
  const told: string[] = [];
  const queue = createAutoSaveQueue({
    write: (entry, images) =>
      new Promise((resolve, reject) =>
        writes.push({ entry, images, end: (error) => (error ? reject(error) : resolve()) }),
      ),
    beforeFirstWrite: () => Promise.reject(new Error('The sweep failed')),
    onWritten: ({ id, createdAt }) => told.push(`${id}${createdAt}`),
    onFailed: (error) => told.push(String(error)),
    discard: (id) => told.push(`discard ${id}`),
  });
  // Waits for the write to begin, since the queue first awaits the sweep and starts it later.
  const write = async (number: number) => {
    await vi.waitFor(() => expect(writes.length).toBeGreaterThan(number));
    return writes[number]!;
  };
  return { queue, told, write };
}

test('only the newest state of a result waits, and each is written by itself', async () => {
  const { queue, told, write } = setUp();
  queue.enqueue(row('a', 1));
  const first = await write(0);
  queue.enqueue(row('a', 2));
  queue.enqueue(row('b', 1));
  // Replaces a2 but keeps its place in the Map, so a3 is still written before b1.
  queue.enqueue(row('a', 3));
  first.end();
  (await write(1)).end();
  (await write(2)).end();
  await queue.whenSettled('b');
  expect(told).toEqual(['a1', 'a3', 'b1']);
});

test('what failed is tried again with its photos', async () => {
  const { queue, told, write } = setUp();
  queue.stage('a.jpg', 'photo' as never);
  queue.enqueue(row('a', 1));
  (await write(0)).end(new Error('full'));
  await vi.waitFor(() => expect(queue.status).toBe('failed'));
  // Not awaited yet: it resolves only after the second write, which the test has to end itself.
  const retried = queue.retry();
  const second = await write(1);
  expect(second.images).toEqual({ front: 'photo' });
  second.end();
  expect(await retried).toBe(true);
  expect(told).toEqual(['Error: full', 'a1']);
});

test('a result that is deleted while it is written is deleted again', async () => {
  const { queue, told, write } = setUp();
  queue.enqueue(row('a', 1));
  const first = await write(0);
  // The running write can't be stopped, so its success leads to discard instead of onWritten.
  queue.cancelPending('a');
  first.end();
  await queue.whenSettled('a');
  // A cancelled id stays barred, so this adds no work.
  queue.enqueue(row('a', 2));
  expect([told, queue.hasWork('a')]).toEqual([['discard a'], false]);
});
