/*
 * Ties sessions to what is on the screen: one is live while the tool has the camera, its screen is
 * in front and the app is active. The hook compares a snapshot of its last run with the present
 * state, asks `endReasonFor` whether that means an end, and then ends, begins or keeps the
 * session. Further effects pass on the time state and the extra figures. React runs the effects in
 * the order written, and the later ones rely on a session begun before them.
 */
import { useEffect, useRef, useSyncExternalStore } from 'react';
import { appState } from '@platform/appState';
import {
  beginSession,
  endSession,
  liveTool,
  setTimeState,
  updateMeta,
  type TimeState,
  type ToolSessionMeta,
} from './session';

interface Inputs extends ToolSessionMeta {
  /** The tool that has the camera. */
  hostTool: string;
  /** The camera's screen is in front. */
  focused: boolean;
  timeState: TimeState;
}

interface Snapshot extends Pick<Inputs, 'tool' | 'mode' | 'hostTool'> {
  isOn: boolean;
  isAppActive: boolean;
}

/** Why the session ends, if it does. */
export function endReasonFor(before: Snapshot | undefined, now: Snapshot): string | null {
  if (!before?.isOn) return null;
  if (now.isOn) return before.mode === now.mode ? null : 'mode_change';
  // Checked before the tools, so leaving the app is `background` even if another tool has the
  // camera by then.
  if (!now.isAppActive) return 'background';
  return now.hostTool === now.tool ? 'blur' : 'tool_switch';
}

/** Keeps a session of the tool live while the user has it before them. */
export function useToolSession(inputs: Inputs): void {
  const { tool, mode, hostTool, focused, timeState, extra } = inputs;
  const isAppActive = useSyncExternalStore(appState.watch, () => appState.current) === 'active';
  const isOn = hostTool === tool && focused && isAppActive;
  const latest = useRef({ inputs, isAppActive });
  const before = useRef<Snapshot>(undefined);
  // Must stay the first effect, so that the next one reads this render's inputs.
  useEffect(() => {
    latest.current = { inputs, isAppActive };
  });

  useEffect(() => {
    const { inputs, isAppActive } = latest.current;
    const now = { isOn, tool, mode, hostTool: inputs.hostTool, isAppActive };
    const reason = endReasonFor(before.current, now);
    const wasOn = before.current?.isOn && before.current.mode === mode;
    before.current = now;
    // Another tool may have begun its session already, and that one must not be ended here.
    if (reason && liveTool() === tool) endSession(reason);
    if (!isOn || wasOn) return;
    beginSession({
      tool,
      mode,
      extra: { ...inputs.extra, low_power: false },
      // Looks up the callback when the session ends, not when it began, as renders in between may
      // have replaced it.
      onBeforeEnd: () => latest.current.inputs.onBeforeEnd?.(),
    });
    // A new session starts as active. When only the mode changed, the effect below doesn't run, so
    // the state is set here.
    setTimeState(inputs.timeState);
  }, [isOn, tool, mode]);

  useEffect(() => {
    if (isOn) setTimeState(timeState);
  }, [isOn, timeState]);

  // Compared as text, so a new object with the same content doesn't run the effect again.
  const extraText = JSON.stringify(extra);
  useEffect(() => {
    if (isOn) updateMeta(JSON.parse(extraText));
  }, [isOn, extraText]);

  // The screen is hidden or gone.
  useEffect(
    () => () => {
      if (liveTool() === tool) endSession('blur');
      // Forgets the old state, so that after a change of tool the next run begins a session
      // instead of taking the ended one as still on.
      before.current = undefined;
    },
    [tool],
  );
}

/** What the model runs on besides the processor. */
export const delegateOf = (model: { delegates?: readonly string[] } | null | undefined): string =>
  model?.delegates ? model.delegates.join('+') || 'cpu' : 'unknown';
