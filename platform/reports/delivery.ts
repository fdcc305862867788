/** Brings the waiting records to the server: some at a time when the page is idle, and whatever fits when it goes. */
import { appState } from '@platform/appState';
import { request } from '@platform/http';
import { whenIdle } from '@platform/idle';
import { network } from '@platform/network';
import { recordsRestored, removeRecords, waitingRecords } from './records';

/** Milliseconds to wait after a record for others, which are then sent in the same batch. */
const GATHERING = 3000;

/** A browser lets 64 kB outlive their page; a character takes up to three bytes. */
const MOST_CHARACTERS = 20_000;

const SILENCE = 30_000;

/** Statuses with which the server refuses records for good. They are dropped, so that they don't hold up the others. */
const REFUSED = [400, 413, 422];

let path: string | undefined;
let planned = false;
let sending = false;

export function deliverTo(server: string): void {
  path = server;
  planDelivery();
}

export function planDelivery(): void {
  if (planned || !path) return;
  planned = true;
  setTimeout(() => {
    whenIdle(() => {
      planned = false;
      void deliver();
    }, GATHERING);
  }, GATHERING);
}

appState.watch(() => {
  if (appState.current === 'background') void deliver();
});
network.watch(planDelivery);

async function deliver(): Promise<void> {
  if (!path || sending || !network.online) return;
  sending = true;
  try {
    await recordsRestored;
    for (let batch = nextBatch(); batch.size > 0; batch = nextBatch()) {
      const { ok, status } = await request(path, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: `[${[...batch.values()].join()}]`,
        keepalive: true,
        timeLimit: SILENCE,
      });
      if (!ok && !REFUSED.includes(status)) return;
      removeRecords([...batch.keys()]);
    }
  } catch {
    // Unsent records stay stored, and are retried with the next one, when the page hides or the network returns.
  } finally {
    sending = false;
  }
}

function nextBatch(): Map<number, string> {
  const batch = new Map<number, string>();
  let length = 0;
  for (const [number, text] of waitingRecords()) {
    length += text.length + 1;
    if (length > MOST_CHARACTERS && batch.size > 0) break;
    batch.set(number, text);
  }
  return batch;
}
