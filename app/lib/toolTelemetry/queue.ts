/**
 * Reports of sessions on their way to the backend. They may be lost: the queue is short, old ones go, and what the
 * backend refuses for good is dropped.
 */
import { appState } from '@platform/appState';
import { whenIdle } from '@platform/idle';
import { keyValueStore } from '@platform/keyValue';
import { SUPABASE_KEY, SUPABASE_URL } from '@app/config/backend';
import { isNetworkFailure } from '@app/lib/supabase/networkFailure';
import { createTimedFetch } from '@app/lib/supabase/timedFetch';
import { recordErrorOnce } from '@app/utils/logs';
import { readStoredJson } from '@app/utils/storedJson';
import { filledText, isObject, number, object, validOf, where } from '@app/utils/validation';

export interface ToolSessionRow {
  readonly id: string;
  readonly started_at: string;
  readonly [field: string]: unknown;
}

const DAY_MS = 86_400_000;
const INSTALL_KEY = 'toolTelemetry.install';
const QUEUE_KEY = 'toolTelemetry.queue';
const LIVE_KEY = 'toolTelemetry.live';
const MOST_ROWS = 50;
const BATCH = 20;
const REPORT_TIMEOUT_MS = 12_000;

const post = createTimedFetch(undefined, REPORT_TIMEOUT_MS, {});

const write = (key: string, value: unknown) => keyValueStore().set(key, JSON.stringify(value));

const storedRow = where<ToolSessionRow>(
  (row) => isObject(row) && typeof row.id === 'string' && 'started_at' in row,
);
const readQueue = (): ToolSessionRow[] => readStoredJson(QUEUE_KEY, validOf(storedRow)) ?? [];

const isFresh = (at: number) => (row: ToolSessionRow) => !(at - Date.parse(row.started_at) > 7 * DAY_MS);

const storedInstall = object({ id: filledText, createdAt: number });

/** A random id that ties the reports of one installation together for a while, and to no user. */
export function installId(at: number): string {
  const known = readStoredJson(INSTALL_KEY, storedInstall);
  if (known && at - known.createdAt < 90 * DAY_MS) return known.id;
  const id = crypto.randomUUID();
  write(INSTALL_KEY, { id, createdAt: at });
  return id;
}

export function enqueue(row: ToolSessionRow, at: number): void {
  write(QUEUE_KEY, [...readQueue(), row].filter(isFresh(at)).slice(-MOST_ROWS));
}

/** Stores the live session's report so far, in case the app is closed in the middle of it. */
export function keepCheckpoint(row: ToolSessionRow | null): void {
  if (row) write(LIVE_KEY, row);
  else keyValueStore().remove(LIVE_KEY);
}

function recoverKilled() {
  const row = readStoredJson(LIVE_KEY, storedRow);
  keepCheckpoint(null);
  if (row) enqueue({ ...row, end_reason: 'killed' }, Date.now());
}

/** Sends the rows. Returns "later" when they are to be retried. */
async function report(rows: readonly ToolSessionRow[]): Promise<'done' | 'later'> {
  try {
    const { ok, status } = await post(`${SUPABASE_URL}/rest/v1/rpc/report_tool_sessions`, {
      method: 'POST',
      headers: {
        apikey: SUPABASE_KEY,
        Authorization: `Bearer ${SUPABASE_KEY}`,
        'Content-Type': 'application/json',
      },
      body: JSON.stringify({ p_rows: rows }),
    });
    if (!ok && (status >= 500 || [401, 404, 408, 429].includes(status))) return 'later';
    if (!ok && status !== 400) recordErrorOnce(new Error(`report_tool_sessions HTTP ${status}`));
    return 'done';
  } catch (error) {
    if (!isNetworkFailure(error)) recordErrorOnce(error);
    return 'later';
  }
}

let flushing: Promise<void> | undefined;

async function flush() {
  const sent = new Set<string>();
  for (;;) {
    const batch = readQueue().filter(isFresh(Date.now())).slice(0, BATCH);
    // Stops when sent rows couldn't be removed from the device, or they would be sent for ever.
    if (batch.length === 0 || batch.some(({ id }) => sent.has(id))) return;
    if ((await report(batch)) === 'later') return;
    for (const { id } of batch) sent.add(id);
    write(
      QUEUE_KEY,
      readQueue().filter(({ id }) => !sent.has(id)),
    );
  }
}

export function flushToolTelemetry(): Promise<void> {
  flushing ??= flush()
    .catch(recordErrorOnce)
    .finally(() => (flushing = undefined));
  return flushing;
}

export const scheduleFlush = (): void => void whenIdle(() => void flushToolTelemetry(), 500);

/** Sends what is left of the last run, and tries again whenever the app comes back. Returns an unsubscribe function. */
export function startToolTelemetry(): () => void {
  recoverKilled();
  scheduleFlush();
  return appState.watch(() => appState.current === 'active' && scheduleFlush());
}
