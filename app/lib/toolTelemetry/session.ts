/**
 * A session is one use of a camera tool. It is reported when it ends, or at the next start if the app was closed first.
 */
import { getCurrentVersion } from '@app/services/appVersion';
import { recordErrorOnce } from '@app/utils/logs';
import type { TelemetryFact } from './facts';
import { enqueue, installId, keepCheckpoint, scheduleFlush, type ToolSessionRow } from './queue';
import { Statistics } from './statistics';

/** "paused": something lies over the camera, or it rests. "idle": it looks less often. */
export type TimeState = 'active' | 'paused' | 'idle';

export interface ToolSessionMeta {
  readonly tool: 'scanner' | 'centering';
  readonly mode: string;
  extra: Readonly<Record<string, unknown>>;
  /** Called just before the session ends: facts that it reports still count. */
  readonly onBeforeEnd?: () => void;
}

interface Session {
  readonly id: string;
  readonly meta: ToolSessionMeta;
  readonly statistics: Statistics;
  readonly startedAt: number;
  state: TimeState;
  stateSince: number;
  /**
   * Holds the time up to `stateSince`; `timesOf` adds what came after.
   */
  readonly ms: Record<TimeState, number>;
  lastCheckpoint: number;
}

const CHECKPOINT_MS = 15_000;
const SHORTEST_MS = 2000;
const LONGEST_MS = 86_400_000;

let live: Session | undefined;
let isEnding = false;
let timer: ReturnType<typeof setInterval> | undefined;

/**
 * Wraps the calls that tools make, so that an error in the statistics is recorded instead of being
 * thrown into the tool's own work.
 */
const guarded =
  <Values extends unknown[]>(run: (...values: Values) => void) =>
  (...values: Values): void => {
    try {
      run(...values);
    } catch (error) {
      recordErrorOnce(error);
    }
  };

export const liveTool = (): ToolSessionMeta['tool'] | null => live?.meta.tool ?? null;

export const beginSession = guarded((meta: ToolSessionMeta, at: number = Date.now()) => {
  // One session is live at a time, so the older one ends at the very moment the new one starts.
  if (live) endSession(live.meta.tool === meta.tool ? 'mode_change' : 'tool_switch', at);
  live = {
    id: crypto.randomUUID(),
    meta,
    statistics: new Statistics(meta.tool, at),
    startedAt: at,
    state: 'active',
    stateSince: at,
    ms: { active: 0, paused: 0, idle: 0 },
    lastCheckpoint: at,
  };
  timer ??= setInterval(() => live && checkpoint(live, Date.now()), CHECKPOINT_MS);
});

export const endSession = guarded((reason: string, at: number = Date.now()) => {
  const session = live;
  if (!session) return;
  // `onBeforeEnd` may itself call `endSession`. The flag keeps that inner call from running the
  // callback again; the inner call ends the session, and the outer one then stops at the next
  // check. The callback has its own guard, so an error in it can't leave the flag set.
  if (!isEnding) {
    isEnding = true;
    guarded(() => session.meta.onBeforeEnd?.())();
    isEnding = false;
  }
  // The callback before the end may have ended the session already.
  if (live !== session) return;
  live = undefined;
  clearInterval(timer);
  timer = undefined;
  const row = rowOf(session, reason, at);
  // Without this the next start would report the same session again as killed.
  keepCheckpoint(null);
  if (!isWorthTelling(session, row)) return;
  enqueue(row, at);
  scheduleFlush();
});

export const setTimeState = guarded((state: TimeState, at: number = Date.now()) => {
  if (!live) return;
  // Time is booked to the state being left. A clock that went back adds nothing, and `stateSince`
  // doesn't go back with it, so no stretch counts twice.
  live.ms[live.state] += Math.max(0, at - live.stateSince);
  live.stateSince = Math.max(at, live.stateSince);
  live.state = state;
  checkpoint(live, at);
});

/** Facts count only while a session is live. */
export const track = guarded((fact: TelemetryFact, at: number = Date.now()) => {
  if (!live) return;
  live.statistics.add(fact, at, timesOf(live, at).active);
  checkpoint(live, at);
});

export function updateMeta(extra: ToolSessionMeta['extra']): void {
  if (live) live.meta.extra = { ...live.meta.extra, ...extra };
}

/**
 * Returns a new object, so a checkpoint can read the times without booking them. With 3000 ms
 * booked as active and `stateSince` 500 ms ago, it gives 3500 while the stored figure stays.
 */
const timesOf = ({ ms, state, stateSince }: Session, at: number) => ({
  ...ms,
  [state]: ms[state] + Math.max(0, at - stateSince),
});

const isWorthTelling = ({ statistics }: Session, { active_ms }: ToolSessionRow) =>
  Number(active_ms) >= SHORTEST_MS || statistics.hasActivity;

/**
 * Goes on at most once in 15 seconds. The row is marked as killed from the start, since it is read
 * back only if no proper end has removed it. While a session isn't worth telling, the stored row
 * is removed instead.
 */
const checkpoint = guarded((session: Session, at: number) => {
  if (at - session.lastCheckpoint < CHECKPOINT_MS) return;
  session.lastCheckpoint = at;
  const row = rowOf(session, 'killed', at);
  keepCheckpoint(isWorthTelling(session, row) ? row : null);
});

/**
 * The session's own figures come after `extra` and win where names are the same. Active, paused
 * and idle time are each capped at one day.
 */
function rowOf(session: Session, reason: string, at: number): ToolSessionRow {
  const times = timesOf(session, at);
  const whole = (ms: number) => Math.min(LONGEST_MS, Math.round(ms));
  return {
    id: session.id,
    started_at: new Date(session.startedAt).toISOString(),
    install_id: installId(at),
    tool: session.meta.tool,
    mode: session.meta.mode,
    end_reason: reason,
    platform: 'android',
    // A browser keeps to itself what it runs on.
    os_version: 'unknown',
    device_model: 'unknown',
    app_version: getCurrentVersion().slice(0, 32) || 'unknown',
    build: 0,
    active_ms: whole(times.active),
    paused_ms: whole(times.paused),
    idle_ms: whole(times.idle),
    schema_v: 1,
    stats: { ...session.meta.extra, ...session.statistics.finish(at) },
  };
}
