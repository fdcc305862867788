/** Measures the phases of the start and reports them once per run. */
import { whenIdle } from '@platform/idle';
import { mark, markedAt } from '@platform/marks';
import { logStartupTiming, type StartupTiming } from '@app/utils/analytics';

type StartupMark =
  | 'nativeLaunchStart'
  | 'nativeLaunchEnd'
  | 'runJsBundleStart'
  | 'runJsBundleEnd'
  | 'rehydrated'
  | 'screenInteractive';

/**
 * The time from nativeLaunchEnd to runJsBundleStart belongs to no phase and counts only in tti_ms,
 * so the phases needn't add up to it.
 */
const SPANS: Record<keyof StartupTiming, readonly [from: StartupMark, to: StartupMark]> = {
  native_launch_ms: ['nativeLaunchStart', 'nativeLaunchEnd'],
  bundle_load_ms: ['runJsBundleStart', 'runJsBundleEnd'],
  js_init_ms: ['runJsBundleEnd', 'rehydrated'],
  render_ms: ['rehydrated', 'screenInteractive'],
  tti_ms: ['nativeLaunchStart', 'screenInteractive'],
};

/** A start that takes longer was interrupted, and says nothing about the app. */
const LONGEST_START_MS = 120_000;

export const markStartup = (name: StartupMark): void => mark(name);

/**
 * Never reset, so a second call queues no second report.
 */
let scheduled = false;

export function scheduleStartupReport(): void {
  if (scheduled) return;
  scheduled = true;
  whenIdle(report, 8000);
}

function report() {
  const timing: StartupTiming = {};
  for (const [field, [from, to]] of Object.entries(SPANS)) {
    const span = markedAt(to)! - markedAt(from)!;
    // An undefined mark makes the span NaN, which fails this comparison as a negative span does,
    // and the field stays out.
    if (span >= 0) timing[field as keyof StartupTiming] = Math.round(span);
  }
  // Without a usable tti_ms the other phases aren't sent either.
  if (timing.tti_ms !== undefined && timing.tti_ms <= LONGEST_START_MS) logStartupTiming(timing);
}
